/** Lets whoever drives the browser's phone open any page. A phone has no such door. */
export function offerNavigation(_navigate: (route: string, params?: object) => void): void {}
