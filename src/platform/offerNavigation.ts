/**
 * Gives `window.phone` in the browser a way to open any page and to press the back button. A phone needs neither: its
 * own back button reaches the stack without it.
 */
export function offerNavigation(_navigate: (route: string, params?: object) => void, _goBack: () => boolean): void {}

/** The same for the pages of the messenger, which has a stack of its own. */
export function offerMessengerNavigation(_navigate: (route: string, params?: object) => void): void {}
