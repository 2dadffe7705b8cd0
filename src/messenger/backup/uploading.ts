import { bytesToHex } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import { type AccountCopy, contentOf } from './accountCopy';
import type { BackupClient, PutBackupResult, ServerBackupRecord } from './backupClient';
import type { KeptState } from './backupState';
import { sealBlob } from './blob';
import type { Keyring, Keys, Wraps } from './keyring';
import { idOf } from './serverCopy';

const ATTEMPTS = 3;

interface Surroundings {
  kept: KeptState;
  keyring: Keyring;
  accountCopy: AccountCopy;
  client: BackupClient;
  token(): string;
  savedPeople(): readonly BackupPerson[];
  now(): number;
}

/** Brings the saved people to the server, and takes the copy away when the backup is switched off. */
export function createUploading(surroundings: Surroundings) {
  const { kept, keyring, accountCopy, client, token, savedPeople, now } = surroundings;

  /** An upload or a deletion is outstanding. */
  const isDue = () =>
    kept.state.mustDeleteCopy || (kept.state.enabled && kept.state.sent !== contentOf(savedPeople(), kept.state));

  /**
   * A deletion that had to wait spares what another phone has written since. It waits on while the people in the copy
   * are not on this phone.
   */
  async function deleteCopy(isLate = true) {
    const { knownCopy, attemptedCopy, givenUpCopy, hasMetCopy, enabled } = kept.state;
    if (isLate && !hasMetCopy && !givenUpCopy && !enabled) return;
    const copy = isLate && (await client.getBackup(token()));
    if (!isLate || (copy && [knownCopy, attemptedCopy, givenUpCopy].includes(idOf(copy))))
      await client.deleteBackup(token());
    kept.changeInTask({
      mustDeleteCopy: undefined,
      knownCopy: undefined,
      attemptedCopy: undefined,
      lastBackedUpAt: undefined,
    });
  }

  /** The answer may get lost where the copy has arrived: the server then holds what was sent. */
  async function put(record: ServerBackupRecord): Promise<PutBackupResult> {
    const session = token();
    try {
      return await client.putBackup(session, record);
    } catch (error) {
      const copy = await client.getBackup(session);
      if (!copy || idOf(copy) !== idOf(record)) throw error;
      return { result: 'ok', version: copy.version };
    }
  }

  /**
   * Uploads the saved people where something has changed, and after `change` in any case. The wraps that `change` makes
   * are stored only once the server has them.
   */
  async function upload(change?: (keys: Keys) => Promise<Wraps>): Promise<boolean> {
    if (kept.state.mustDeleteCopy) await deleteCopy();
    if (!kept.state.enabled) return false;
    for (let attempts = 0; attempts < ATTEMPTS; attempts++) {
      const meeting = await accountCopy.meet();
      if (meeting !== 'opened' && meeting !== 'none') return false;
      if (!change && !isDue()) return true;
      const keys = await keyring.ready();
      if (!keys) return false;
      const changes = await change?.(keys);
      const wraps = { ...kept.state, ...changes };
      const people = savedPeople();
      const record: ServerBackupRecord = {
        ciphertext: sealBlob(people, keys.masterKey),
        wrapped_key: wraps.wrappedKey ?? null,
        wrapped_key_recovery: wraps.wrappedKeyRecovery,
        salt: bytesToHex(keys.salt),
        kdf_params: JSON.stringify(keys.params),
        version: kept.state.version + 1,
      };
      kept.changeInTask({ attemptedCopy: idOf(record), sent: undefined });
      const answer = await put(record);
      if (answer.result === 'stale') continue;
      // The password may have been changed meanwhile.
      const hasNewWrap = kept.state.hasNewWrap && (kept.state.wrappedKey ?? null) !== record.wrapped_key;
      kept.changeInTask({
        ...changes,
        hasNewWrap: hasNewWrap || undefined,
        hasMetCopy: true,
        knownCopy: idOf(record),
        attemptedCopy: undefined,
        givenUpCopy: undefined,
        damagedCopy: undefined,
        version: answer.version,
        sent: contentOf(people, wraps),
        lastBackedUpAt: now(),
      });
      return true;
    }
    throw new Error('the server held a newer copy each time');
  }

  return { isDue, deleteCopy, upload };
}
