import { hexToBytes } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import type { ServerBackupRecord } from './backupClient';
import { openBlob } from './blob';
import { areCostsSound, deriveWrappingKey, type KdfParams, safeParseParams, unwrapKey } from './keys';

interface OpenedCopy {
  masterKey: Uint8Array;
  people: BackupPerson[];
}

export const attempt = <Result>(work: () => Result): Result | null => {
  try {
    return work();
  } catch {
    return null;
  }
};

/** How keys for a record are derived; null when it can never open. */
export function derivationOf(record: ServerBackupRecord): { salt: Uint8Array; params: KdfParams } | null {
  const params = safeParseParams(record.kdf_params);
  const salt = attempt(() => hexToBytes(record.salt));
  return salt && areCostsSound(params) ? { salt, params } : null;
}

/** Opens the server's copy with a password or a phrase, by the wrapped key that goes with it. */
export async function openCopy(
  record: ServerBackupRecord,
  wrapped: string,
  secret: string,
): Promise<OpenedCopy | 'wrong' | 'damaged'> {
  const derivation = derivationOf(record);
  if (!derivation) return 'damaged';
  const wrappingKey = await deriveWrappingKey(secret, derivation.salt, derivation.params);
  const masterKey = attempt(() => unwrapKey(wrapped, wrappingKey));
  if (!masterKey) return 'wrong';
  const people = attempt(() => openBlob(record.ciphertext, masterKey));
  return people ? { masterKey, people } : 'damaged';
}
