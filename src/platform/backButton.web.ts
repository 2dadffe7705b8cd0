import { phoneSide } from './phone.web';

/** The browser's stack was there before everybody else and is always asked last. */
export function listenAboveStack(): void {}

export const onBackPress = (handler: () => boolean): (() => void) => phoneSide.onBack(handler);

export const onTopmostBackPress = (handler: () => boolean): (() => void) => phoneSide.onBack(handler, true);
