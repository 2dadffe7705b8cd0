import { phoneSide } from './phone.web';

/** In the browser the stack's handler is registered first, and so always asked last. */
export function listenAboveStack(): void {}

export const onBackPress = (handler: () => boolean): (() => void) => phoneSide.onBack(handler);

export const onTopmostBackPress = (handler: () => boolean): (() => void) => phoneSide.onBack(handler, true);
