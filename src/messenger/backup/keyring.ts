import { bytesToHex, hexToBytes } from '#/platform/crypto';
import type { BackupState, KeptState } from './backupState';
import {
  DEFAULT_KDF_PARAMS,
  deriveWrappingKey,
  generateMasterKey,
  generateSalt,
  type KdfParams,
  unwrapKey,
  wrapKey,
} from './keys';
import { attempt } from './serverCopy';

export interface Keys {
  masterKey: Uint8Array;
  salt: Uint8Array;
  params: KdfParams;
}

/** What opens the backup, and who. */
export type Wraps = Partial<Pick<BackupState, 'wrappedKey' | 'wrappedKeyRecovery' | 'phraseOnly'>>;

export type Keyring = ReturnType<typeof createKeyring>;

/** This phone's key of the backup, locked with the account's password. `passwords`: the present one first. */
export function createKeyring(kept: KeptState, passwords: () => readonly string[]) {
  /** The password that `wrappedKey` was last compared with. Another phone may have changed it since. */
  let followed: string | undefined;

  function held(): Keys | null {
    const { masterKeyHex, saltHex, kdfParams } = kept.state;
    if (!masterKeyHex || !saltHex || !kdfParams) return null;
    return { masterKey: hexToBytes(masterKeyHex), salt: hexToBytes(saltHex), params: kdfParams };
  }

  const lock = async ({ masterKey, salt, params }: Keys, secret: string) =>
    wrapKey(masterKey, await deriveWrappingKey(secret, salt, params));

  const isLocked = () => {
    const { wrappedKey, wrappedKeyRecovery, phraseOnly } = kept.state;
    return held() !== null && (wrappedKey !== undefined || (phraseOnly === true && wrappedKeyRecovery !== null));
  };

  return {
    held,
    lock,
    isLocked,
    /** Other keys have been adopted, which the present password may not open. */
    follow() {
      followed = undefined;
    },
    /** Whether the present password, where it is known, was compared with the wrap. */
    isFollowing: () => [undefined, followed].includes(passwords()[0]),
    /** A backup that is switched on again gets another key, unless nothing could lock that one. */
    renew() {
      if (passwords().length === 0) return;
      kept.changeInTask({
        masterKeyHex: undefined,
        saltHex: undefined,
        kdfParams: undefined,
        wrappedKey: undefined,
        wrappedKeyRecovery: null,
        phraseOnly: undefined,
        hasNewWrap: undefined,
      });
    },

    /** The keys, with at least one wrap for them. Null when a wrap is missing and the password is not in memory. */
    async ready(): Promise<Keys | null> {
      const keys = held();
      if (isLocked()) return keys;
      const [secret] = passwords();
      if (!secret) return null;
      const made: Keys = keys ?? { masterKey: generateMasterKey(), salt: generateSalt(), params: DEFAULT_KDF_PARAMS };
      const wrappedKey = await lock(made, secret);
      followed = secret;
      kept.changeInTask({
        masterKeyHex: bytesToHex(made.masterKey),
        saltHex: bytesToHex(made.salt),
        kdfParams: made.params,
        wrappedKey,
        phraseOnly: undefined,
      });
      return made;
    },

    /**
     * Locks the key with a password that is new to this phone, and stores that before anything is sent: the app may end
     * at any moment, and after a restart the password is no longer known.
     */
    async followPassword() {
      const [secret] = passwords();
      const keys = held();
      const { wrappedKey, masterKeyHex } = kept.state;
      if (!secret || !keys || !wrappedKey || secret === followed) return;
      const wrappingKey = await deriveWrappingKey(secret, keys.salt, keys.params);
      if (kept.isClosed || kept.state.masterKeyHex !== masterKeyHex || kept.state.phraseOnly) return;
      followed = secret;
      if (attempt(() => unwrapKey(kept.state.wrappedKey ?? '', wrappingKey))) return;
      kept.changeAtOnce({ wrappedKey: wrapKey(keys.masterKey, wrappingKey), hasNewWrap: true });
    },
  };
}
