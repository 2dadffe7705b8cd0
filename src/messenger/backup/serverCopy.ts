import { bytesToHex, hexToBytes, sha256, utf8ToBytes } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import type { ServerBackupRecord } from './backupClient';
import { isSealedLength, openBlob } from './blob';
import { areCostsSound, deriveWrappingKey, isWrappedKey, type KdfParams, safeParseParams, unwrapKey } from './keys';

export interface OpenedCopy {
  masterKey: Uint8Array;
  people: BackupPerson[];
  /** The password, or phrase, that has opened it; missing where this phone's own key did. */
  secret?: string;
}

export const digest = (value: unknown) => bytesToHex(sha256(utf8ToBytes(JSON.stringify(value))));

/** The same for the same copy, whichever version the server gives it. */
export const idOf = (copy: ServerBackupRecord): string =>
  digest([copy.ciphertext, copy.wrapped_key ?? null, copy.wrapped_key_recovery ?? null, copy.salt, copy.kdf_params]);

export const attempt = <Result>(work: () => Result): Result | null => {
  try {
    return work();
  } catch {
    return null;
  }
};

/** How keys for a record are derived; null when it can never open. */
function derivationOf(record: ServerBackupRecord): { salt: Uint8Array; params: KdfParams } | null {
  const params = safeParseParams(record.kdf_params);
  const salt = attempt(() => hexToBytes(record.salt));
  return salt?.length && areCostsSound(params) ? { salt, params } : null;
}

/** Whether every member has its form. An answer that was cut off has not. */
const isWhole = (copy: ServerBackupRecord): boolean =>
  isSealedLength(copy.ciphertext) &&
  [copy.wrapped_key, copy.wrapped_key_recovery].every((wrapped) => !wrapped || isWrappedKey(wrapped)) &&
  derivationOf(copy) !== null;

/**
 * Opens the server's copy with the first password, or phrase, that fits the wrapped key. "wrong" when none does,
 * "damaged" when nothing ever will.
 */
export async function openCopy(
  copy: ServerBackupRecord,
  wrapped: string,
  secrets: readonly string[],
): Promise<OpenedCopy | 'wrong' | 'damaged'> {
  const derivation = derivationOf(copy);
  if (!derivation || !isWhole(copy)) return 'damaged';
  for (const secret of secrets) {
    const wrappingKey = await deriveWrappingKey(secret, derivation.salt, derivation.params);
    const masterKey = attempt(() => unwrapKey(wrapped, wrappingKey));
    const opened = masterKey && openWithKey(copy, masterKey);
    if (masterKey) return opened ? { ...opened, secret } : 'damaged';
  }
  return 'wrong';
}

export function openWithKey(copy: ServerBackupRecord, masterKey: Uint8Array): OpenedCopy | null {
  const people = attempt(() => openBlob(copy.ciphertext, masterKey));
  return people ? { masterKey, people } : null;
}
