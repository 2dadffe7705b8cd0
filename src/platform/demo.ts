/**
 * Lets whoever drives the browser's phone open any page and go back with its hardware button. A phone needs neither:
 * its own button reaches the stack by itself.
 */
export function offerNavigation(_navigate: (route: string, params?: object) => void, _goBack: () => boolean): void {}
