/** What lets a keyboard scroll a text that has no control in it. A phone needs nothing for that. */
export const keyboardScroll = {};
