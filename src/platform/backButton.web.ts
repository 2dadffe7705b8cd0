import { phoneSide } from './phone.web';

export const onBackPress = (handler: () => boolean): (() => void) => phoneSide.onBack(handler);
