import { bytesToHex, hexToBytes } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import type { BackupClient, ServerBackupRecord } from './backupClient';
import type { KeptState, Wraps } from './backupState';
import { openBlob, sealBlob } from './blob';
import { deriveWrappingKey, type Keys, lockKey, newKeys, safeParseParams, unwrapKey } from './keys';
import type { SavedPeople } from './people';

const ROUNDS = 3;

interface OpenedCopy {
  masterKey: Uint8Array;
  people: BackupPerson[];
}

const attempt = <Result>(work: () => Result): Result | null => {
  try {
    return work();
  } catch {
    return null;
  }
};

const openWithKey = (copy: ServerBackupRecord, masterKey: Uint8Array): OpenedCopy => ({
  masterKey,
  people: openBlob(copy.ciphertext, masterKey),
});

const sealCopy = (
  people: readonly BackupPerson[],
  { masterKey, salt, params }: Keys,
  { wrappedKey, wrappedKeyRecovery }: Wraps,
  version: number,
): ServerBackupRecord => ({
  ciphertext: sealBlob(people, masterKey),
  wrapped_key: wrappedKey ?? null,
  wrapped_key_recovery: wrappedKeyRecovery ?? null,
  salt: bytesToHex(salt),
  kdf_params: JSON.stringify(params),
  version,
});

/** Null when the password, or phrase, is another one. Fails where nothing can open the copy. */
export async function openWithSecret(
  copy: ServerBackupRecord,
  wrapped: string,
  secret: string,
): Promise<OpenedCopy | null> {
  const wrappingKey = await deriveWrappingKey(secret, hexToBytes(copy.salt), safeParseParams(copy.kdf_params));
  const masterKey = attempt(() => unwrapKey(wrapped, wrappingKey));
  return masterKey && openWithKey(copy, masterKey);
}

/** The same for the same people, in whatever order. */
const textOf = (people: readonly BackupPerson[]) =>
  people
    .map((person) => JSON.stringify(person))
    .sort()
    .join();

/** "wrong": another secret may open the copy. */
export type Unlocking = 'ok' | 'wrong' | 'error';

interface Surroundings {
  kept: KeptState;
  people: SavedPeople;
  client: BackupClient;
  session(): string | undefined;
  /** The account's, while it is in memory. */
  password(): string | undefined;
}

/** The one copy that the server keeps for all phones of an account. */
export function createServerCopy({ kept, people, client, session, password }: Surroundings) {
  const { step } = kept;
  /** The copy, where nothing here opens it. */
  let unopened: ServerBackupRecord | null = null;
  /** After "Start with nobody" or "Replace it", until the app ends, an upload may replace the copy that does not open. */
  let isGivenUp = false;
  let restoreCount = 0;
  /** The people in the copy, as far as this phone knows. */
  let held: string | undefined;
  /** The password that `wrappedKey` was compared with last. Another phone may have changed it since. */
  let followed: string | undefined;

  /** The copy is open here, replaced or gone. */
  function settle() {
    unopened = null;
    isGivenUp = false;
  }

  const hasNews = () => held !== textOf(people.saved());

  /** This phone's keys, if a password or phrase opens the copies that they seal. */
  function lockedKeys(): Keys | null {
    const { masterKeyHex, saltHex, kdfParams, wrappedKey, wrappedKeyRecovery } = kept.state;
    if (!masterKeyHex || !saltHex || !kdfParams || !(wrappedKey || wrappedKeyRecovery)) return null;
    return { masterKey: hexToBytes(masterKeyHex), salt: hexToBytes(saltHex), params: kdfParams };
  }

  /** As `lockedKeys`. The first ones are made as soon as there is a password to lock them with. */
  async function readyKeys(): Promise<Keys | null> {
    const present = lockedKeys();
    const secret = password();
    if (present || !secret) return present;
    const keys = newKeys();
    const wrappedKey = await step(lockKey(keys, secret));
    followed = secret;
    const [masterKeyHex, saltHex] = [bytesToHex(keys.masterKey), bytesToHex(keys.salt)];
    kept.change({ masterKeyHex, saltHex, kdfParams: keys.params, wrappedKey });
    return keys;
  }

  /** The present password, where the key is still locked with another one. */
  async function findNewPassword(): Promise<string | undefined> {
    const keys = lockedKeys();
    const secret = password();
    const { wrappedKey } = kept.state;
    if (!keys || !wrappedKey || !secret || secret === followed) return;
    const wrappingKey = await step(deriveWrappingKey(secret, keys.salt, keys.params));
    if (!attempt(() => unwrapKey(wrappedKey, wrappingKey))) return secret;
    followed = secret;
  }

  /** Brings the people of the copy to this phone, then its keys. `isWanted`: the user herself has unlocked it. */
  async function take(copy: ServerBackupRecord, opened: OpenedCopy, isWanted = false) {
    restoreCount = await step(people.restore(opened.people));
    settle();
    held = textOf(opened.people);
    const { enabled, explained, lastBackedUpAt = Date.now() } = kept.state;
    kept.change({
      // A backup that she has declined stays off until she herself unlocks one.
      enabled: enabled || isWanted || !explained,
      explained: true,
      version: copy.version,
      masterKeyHex: bytesToHex(opened.masterKey),
      saltHex: copy.salt,
      kdfParams: safeParseParams(copy.kdf_params),
      wrappedKey: copy.wrapped_key ?? undefined,
      wrappedKeyRecovery: copy.wrapped_key_recovery ?? null,
      ...(!hasNews() && { lastBackedUpAt }),
    });
  }

  /** Opens the copy with this phone's key, or with the password in memory. */
  async function open(copy: ServerBackupRecord): Promise<boolean> {
    const keys = lockedKeys();
    const secret = password();
    let opened = keys && attempt(() => openWithKey(copy, keys.masterKey));
    // A key keeps its salt and its costs. If the server could name cheaper ones, the next wrap would give the password away.
    if (opened && keys) copy = { ...copy, salt: bytesToHex(keys.salt), kdf_params: JSON.stringify(keys.params) };
    if (!opened && secret && copy.wrapped_key) {
      opened = await step(openWithSecret(copy, copy.wrapped_key, secret).catch(() => null));
      if (opened) followed = secret;
    }
    if (opened) await take(copy, opened);
    else unopened = copy;
    return opened !== null;
  }

  return {
    /** The copy that only something typed can open. */
    get unopened() {
      return isGivenUp ? null : unopened;
    },
    /** Also after "Start with nobody", when the next upload replaces it. */
    get isLocked() {
      return unopened !== null;
    },
    /** How many people the copy that was opened last has brought. */
    get restoreCount() {
      return restoreCount;
    },
    hasNews,
    /** Whether a backup can be made now. */
    canLock: () => lockedKeys() !== null || password() !== undefined,

    /**
     * Reads the copy, saves the people whom this phone lacks, and writes it anew where this phone has something else. The
     * wraps that `change` makes are stored once the server has them. True when the copy holds everything.
     */
    async sync(change?: (keys: Keys) => Promise<Wraps>): Promise<boolean> {
      const token = session();
      if (!token) throw new Error('not signed in');
      if (kept.state.mustDeleteCopy) {
        await client.deleteBackup(token);
        kept.change({ mustDeleteCopy: undefined });
      }
      // Before the copy is read: its wrap may belong to a newer password than the one that this phone knows.
      const newPassword = await findNewPassword();
      for (let round = 1; round <= ROUNDS; round++) {
        const copy = await step(client.getBackup(token));
        if (!copy) settle();
        if (copy && !(await open(copy)) && !isGivenUp) {
          const { enabled, explained } = kept.state;
          kept.change({ version: 0, enabled: false, explained: explained && !enabled, lastBackedUpAt: undefined });
          return false;
        }
        const keys = await readyKeys();
        if (!keys) return false;
        const wraps: Wraps = {};
        if (newPassword && kept.state.wrappedKey) wraps.wrappedKey = await step(lockKey(keys, newPassword));
        if (!kept.state.enabled) {
          if (!copy) kept.change(wraps);
          return false;
        }
        if (change) Object.assign(wraps, await step(change(keys)));
        const list = people.saved();
        if (copy && !unopened && !hasNews() && Object.keys(wraps).length === 0) return true;

        const record = sealCopy(list, keys, { ...kept.state, ...wraps }, (copy?.version ?? 0) + 1);
        const answer = await step(
          client.putBackup(token, record).catch((error) => {
            // It may have arrived all the same, which the next round sees.
            if (round === ROUNDS) throw error;
          }),
        );
        if (answer?.result !== 'ok') continue;
        settle();
        held = textOf(list);
        if (newPassword) followed = newPassword;
        kept.change({ ...wraps, version: answer.version, lastBackedUpAt: Date.now() });
        return true;
      }
      throw new Error('the server held another copy each time');
    },

    /** Opens the copy with what was typed, where it has a wrap of that kind. */
    async unlock(kind: 'wrapped_key' | 'wrapped_key_recovery', secret: string): Promise<Unlocking> {
      const copy = unopened;
      const wrapped = copy?.[kind];
      if (!copy || !wrapped) return 'error';
      const opened = await step(openWithSecret(copy, wrapped, secret));
      if (!opened) return 'wrong';
      followed = undefined;
      await take(copy, opened, true);
      return 'ok';
    },

    giveUp() {
      isGivenUp = unopened !== null;
    },

    /** Undoes `giveUp`: no upload may replace the copy that does not open. */
    keep() {
      isGivenUp = false;
    },

    /** Deletes the copy at the next sync, and forgets the keys at once. */
    remove(explained: boolean) {
      settle();
      kept.switchOff(explained);
    },
  };
}
