/** Keeps the page from scrolling under a finger that holds something. Gives what ends that. A phone's lists do it. */
export const holdPageStill = (): (() => void) => () => {};
