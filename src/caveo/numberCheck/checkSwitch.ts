import { ignoreFailure } from '#/base/inBackground';
import { storage } from '#/platform/storage';

const KEY = 'caveo.checkTextsCalls.on';

/** Whether the member lets Caveo check who texted and called. */
export const isCheckOn = async (): Promise<boolean> => (await storage.get(KEY).catch(() => null)) === '1';

export const setCheckOn = (isOn: boolean): Promise<void> => storage.set(KEY, isOn ? '1' : '0').catch(ignoreFailure);
