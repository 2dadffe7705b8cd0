import { ignoreFailure } from '#/base/inBackground';
import { credentials } from '#/platform/credentials';

const SERVICE = 'caveo_muted_threads';

/** Keeps the muted threads where the phone's own notifications can look them up. */
export const persistMutedThreads = (threads: readonly string[]): Promise<void> =>
  credentials
    .set(SERVICE, { username: 'muted', password: JSON.stringify([...new Set(threads.map(String))]) })
    .catch(ignoreFailure);
