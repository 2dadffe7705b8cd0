import { storage } from '#/platform/storage';

/** Belongs to the session: after its end, the web view may hold what an earlier user did in the shop. */
const KEY = 'shop.clean';

export const isClean = async (): Promise<boolean> => (await storage.get(KEY).catch(() => null)) !== null;

export const noteClean = (): Promise<void> => storage.set(KEY, '1');
