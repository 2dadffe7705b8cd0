import { phoneSide } from './phone.web';

export const isAppActive = (): boolean => phoneSide.active;

export const onAppActive = (listener: (active: boolean) => void): (() => void) => phoneSide.on('active', listener);
