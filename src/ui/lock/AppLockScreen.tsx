import { plainPage } from '#/ui/plainPage';

export const AppLockScreen = plainPage('AppLock');
