import { bytesToHex, sha256, utf8ToBytes } from './crypto';
import { documentFolder, phoneFile, phoneFolder } from './phoneFiles';

const folder = () => phoneFolder(documentFolder(), 'lost-keys');
/** A file, since the key-value store may be what is locked; a hash, since the name may hold a user's id. */
const markOf = (service: string) => phoneFile(folder(), bytesToHex(sha256(utf8ToBytes(service))).slice(0, 32));

const metInThisStart = new Set<string>();
const lost = new Set<string>();

/**
 * For an entry that cannot be read, or is missing though it must be there: whether it is lost for good. One failure proves
 * nothing; the same one at the next start does.
 */
export function isEntryLost(service: string): boolean {
  if (metInThisStart.has(service)) return lost.has(service);
  metInThisStart.add(service);
  const mark = markOf(service);
  if (mark.exists) {
    lost.add(service);
    return true;
  }
  folder().create({ intermediates: true, idempotent: true });
  mark.write('');
  return false;
}

/** Whether an entry was closed with another key than the phone has now. Asking again at once does not help. */
export const isKeyGone = (failure: unknown): boolean =>
  failure instanceof Error && failure.message.includes('Authentication tag verification failed');

/** Whether the phone has lost the key of an entry, which then can never be read again. */
export const isKeyLost = (service: string, failure: unknown): boolean => isKeyGone(failure) && isEntryLost(service);

/** The entry could be read, or was removed. */
export function clearLostKey(service: string): void {
  const mark = markOf(service);
  if (mark.exists) mark.delete();
}
