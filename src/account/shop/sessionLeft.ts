import { onSessionLeft } from '#/api/signOut';
import { storage } from '#/platform/storage';

const KEY = 'shop.session_left';

onSessionLeft(() => storage.set(KEY, '1'));

/** Whether the web view may still hold what an earlier user did in the shop. */
export const hasTraces = async (): Promise<boolean> => (await storage.get(KEY).catch(() => '1')) !== null;

export const forgetTraces = (): Promise<void> => storage.remove(KEY);
