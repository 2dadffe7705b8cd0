import { bytesToHex, sha256, utf8ToBytes } from './crypto';
import { documentFolder, phoneFile, phoneFolder } from './phoneFiles';

const folder = () => phoneFolder(documentFolder(), 'lost-keys');
/** A file, since the key-value store may be what is locked; a hash, since the name may hold a user's id. */
const markOf = (service: string) => phoneFile(folder(), bytesToHex(sha256(utf8ToBytes(service))).slice(0, 32));

const metInThisStart = new Set<string>();

/**
 * Whether the phone has lost the key of an entry, which then can never be read again. One failure proves nothing; the
 * same one at the next start does.
 */
export function isKeyLost(service: string, failure: unknown): boolean {
  const isWrongKey = failure instanceof Error && failure.message.includes('Authentication tag verification failed');
  if (!isWrongKey || metInThisStart.has(service)) return false;
  metInThisStart.add(service);
  const mark = markOf(service);
  if (mark.exists) return true;
  folder().create({ intermediates: true, idempotent: true });
  mark.write('');
  return false;
}

/** The entry could be read, or is gone. */
export function clearLostKey(service: string): void {
  const mark = markOf(service);
  if (mark.exists) mark.delete();
}
