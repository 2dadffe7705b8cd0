import { storage } from '#/platform/storage';
import { reportPresence } from './notifications';

const DEVICE_KEY = 'presenceDeviceId';

const newDeviceId = () => `d_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 10)}`;

async function readDeviceId(): Promise<string> {
  const fresh = newDeviceId();
  try {
    const known = await storage.get(DEVICE_KEY);
    if (!known) await storage.set(DEVICE_KEY, fresh);
    return known || fresh;
  } catch {
    return fresh;
  }
}

let deviceId: Promise<string> | undefined;

/** This installation, as presence reports name it. Never fails. */
export const getPresenceDeviceId = (): Promise<string> => (deviceId ??= readDeviceId());

interface Presence {
  screenKey: string;
  foreground: boolean;
}

/** Reports each change of what is in front, and never the same twice in a row. */
export function createPresenceReporter() {
  let token: string | null = null;
  let last: Presence | null = null;

  return {
    setToken(next: string | null) {
      token = next;
      if (!next) last = null;
    },
    async report(next: Presence) {
      if (!token || (last?.screenKey === next.screenKey && last.foreground === next.foreground)) return;
      const before = last;
      last = next;
      try {
        const id = await getPresenceDeviceId();
        // The token may have been renewed meanwhile, or the session ended.
        if (token) await reportPresence(token, id, next.screenKey, next.foreground);
      } catch {
        // The next event sends it again.
        if (last?.screenKey === next.screenKey) last = before;
      }
    },
  };
}
