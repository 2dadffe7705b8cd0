export const keyboardScroll = { tabIndex: 0 } as const;
