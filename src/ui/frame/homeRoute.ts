/** The route to which every control that leads home goes. */
let route = 'Launcher';

export const homeRoute = () => route;
export const setHomeRoute = (next: string) => {
  route = next;
};
