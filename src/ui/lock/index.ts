export { AppLockProvider, useAppLock } from './AppLockProvider';
export { AppLockScreen } from './AppLockScreen';
