import { wait } from '#/base/wait';
import { bytesToHex } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import type { BackupClient, ServerBackupRecord } from './backupClient';
import type { KeptState } from './backupState';
import type { Keyring, Wraps } from './keyring';
import { isWrappedKey, safeParseParams } from './keys';
import { normalizePhrase } from './phrase';
import { digest, idOf, type OpenedCopy, openCopy, openWithKey } from './serverCopy';

/** A copy that nothing opens may have been damaged on its way. It counts as lost once it was read so for this long. */
const DAMAGE_HOLDS_MS = 60 * 60_000;
const READINGS = 4;

/**
 * What came of the account's copy on the server. "opened": its people are on this phone, too. "none": there is none that
 * must be kept. The others say why it does not open, "lost" that it never will; nothing may replace it then.
 */
export type Meeting = 'opened' | 'none' | Unopened;
type Unopened = 'needsPhrase' | 'needsPassword' | 'otherPassword' | 'lost';

export type Secret = 'phrase' | 'password';

interface Surroundings {
  kept: KeptState;
  keyring: Keyring;
  client: BackupClient;
  token(): string;
  passwords(): readonly string[];
  savedPeople(): readonly BackupPerson[];
  /** Gives how many of them are on this phone now. Resolves when they are stored. */
  restorePeople(people: BackupPerson[]): Promise<number>;
  now(): number;
  /** Between two readings of a copy that this phone does not know. */
  readingPauseMs: number;
}

export type AccountCopy = ReturnType<typeof createAccountCopy>;

export const contentOf = (people: readonly BackupPerson[], { wrappedKey, wrappedKeyRecovery }: Wraps) =>
  digest([people, wrappedKey ?? null, wrappedKeyRecovery ?? null]);

const sorted = (people: readonly BackupPerson[]) => people.map((person) => JSON.stringify(person)).sort();
const isSameList = (one: readonly BackupPerson[], other: readonly BackupPerson[]) =>
  digest(sorted(one)) === digest(sorted(other));

/** The one copy that the server keeps for all phones of an account. Nothing is written over it before it was read here. */
export function createAccountCopy(surroundings: Surroundings) {
  const { kept, keyring, client, token, passwords, savedPeople, restorePeople, now } = surroundings;
  let unopened: ServerBackupRecord | null = null;
  let restoreCount = 0;
  /** The copy and the passwords that did not open it: to try them takes a while. */
  let triedInVain = '';

  /** An answer that this phone does not expect is asked for again, until two in a row agree. */
  async function read(): Promise<ServerBackupRecord | null> {
    const session = token();
    let last: string | null | undefined;
    for (let readings = 0; readings < READINGS; readings++) {
      if (readings > 0) await wait(surroundings.readingPauseMs);
      const copy = await client.getBackup(session);
      const id = copy && idOf(copy);
      if (id === last || id === kept.state.knownCopy) return copy;
      last = id;
    }
    throw new Error('the server gave another copy each time');
  }

  /**
   * Takes over the people of a copy that has just been opened, then its keys, and what another phone has changed of its
   * wraps. In this order: a phone that has the keys is no longer shown what was restored.
   */
  async function take(copy: ServerBackupRecord, { masterKey, people, secret }: OpenedCopy) {
    restoreCount = await restorePeople(people);
    const { state } = kept;
    const masterKeyHex = bytesToHex(masterKey);
    const id = idOf(copy);
    const isOwnKey = masterKeyHex === state.masterKeyHex;
    if (!isOwnKey) {
      keyring.follow();
      kept.changeInTask({
        masterKeyHex,
        saltHex: copy.salt,
        kdfParams: safeParseParams(copy.kdf_params),
        hasNewWrap: undefined,
      });
    }
    // What this phone has sent without an answer was never said to hold: its own wraps do.
    const isOwnAttempt = isOwnKey && id === state.attemptedCopy;
    const areWrapsWhole = [copy.wrapped_key, copy.wrapped_key_recovery].every((wrap) => !wrap || isWrappedKey(wrap));
    if (!isOwnAttempt && areWrapsWhole) {
      // The wrap for a new password is still to follow.
      const wrappedKey = kept.state.hasNewWrap ? state.wrappedKey : copy.wrapped_key;
      kept.changeInTask({
        wrappedKey: copy.wrapped_key ? (wrappedKey ?? undefined) : undefined,
        wrappedKeyRecovery: copy.wrapped_key_recovery ?? null,
        phraseOnly: !copy.wrapped_key,
      });
    }
    const held = { wrappedKey: copy.wrapped_key ?? undefined, wrappedKeyRecovery: copy.wrapped_key_recovery ?? null };
    const isFollowed = !kept.state.hasNewWrap || copy.wrapped_key === kept.state.wrappedKey;
    const opensWithPassword = secret === undefined ? keyring.isFollowing() : secret === passwords()[0];
    const isReady = isFollowed && (!copy.wrapped_key || opensWithPassword);
    const isComplete = isSameList(people, savedPeople());
    kept.changeInTask({
      enabled: state.explained ? state.enabled : true,
      explained: true,
      version: copy.version,
      hasMetCopy: true,
      hasNewWrap: isFollowed ? undefined : true,
      knownCopy: id,
      attemptedCopy: undefined,
      givenUpCopy: undefined,
      damagedCopy: undefined,
      sent: isComplete && keyring.isLocked() ? contentOf(savedPeople(), held) : undefined,
      ...(isComplete && isReady && { lastBackedUpAt: state.lastBackedUpAt ?? now() }),
    });
    unopened = null;
  }

  /** Whether the copy has been read as damaged for long enough to say that nobody will ever open it. */
  function isLost(id: string): boolean {
    const { damagedCopy } = kept.state;
    if (damagedCopy?.id === id) return now() - damagedCopy.since >= DAMAGE_HOLDS_MS;
    kept.changeInTask({ damagedCopy: { id, since: now() } });
    return false;
  }

  /** Made with this phone's key, which therefore should open it. */
  const isOwn = (copy: ServerBackupRecord) => copy.salt === kept.state.saltHex;

  async function open(copy: ServerBackupRecord): Promise<OpenedCopy | Unopened | 'damaged'> {
    const own = keyring.held();
    const mine = own && openWithKey(copy, own.masterKey);
    if (mine) return mine;
    if (isOwn(copy)) return 'damaged';
    if (!copy.wrapped_key) return 'needsPhrase';
    const secrets = passwords();
    if (secrets.length === 0) return 'needsPassword';
    const attempt = [idOf(copy), ...secrets].join(' ');
    if (attempt === triedInVain) return 'otherPassword';
    const opened = await openCopy(copy, copy.wrapped_key, secrets);
    if (opened !== 'wrong') return opened;
    triedInVain = attempt;
    return 'otherPassword';
  }

  return {
    /** The copy that nothing here has opened, unless the user has given it up. */
    get unopened() {
      return unopened && idOf(unopened) !== kept.state.givenUpCopy ? unopened : null;
    },
    /** How many people the copy that was opened last has brought. */
    get restoreCount() {
      return restoreCount;
    },

    /** Reads the copy, and brings the people in it to this phone. Fails where another reading may give a whole one. */
    async meet(): Promise<Meeting> {
      const copy = await read();
      if (!copy) {
        unopened = null;
        kept.changeInTask({ hasMetCopy: true, version: 0, knownCopy: null, sent: undefined });
        return 'none';
      }
      const opened = await open(copy);
      if (typeof opened === 'object') {
        await take(copy, opened);
        return 'opened';
      }
      const id = idOf(copy);
      if (opened === 'damaged' && !isLost(id)) throw new Error('the copy is damaged');
      // Whoever is in a copy of this phone's own is on this phone, too.
      const isReplaceable = id === kept.state.givenUpCopy || (opened === 'damaged' && isOwn(copy));
      unopened = isReplaceable ? null : copy;
      if (isReplaceable) {
        kept.changeInTask({ version: copy.version });
        return 'none';
      }
      const { enabled, explained } = kept.state;
      // The account has a backup, so there is nothing to ask about one.
      const isOn = opened === 'needsPassword' && !explained ? true : enabled;
      kept.changeInTask({
        enabled: isOn,
        explained: explained || isOn,
        hasMetCopy: false,
        lastBackedUpAt: undefined,
      });
      return opened === 'damaged' ? 'lost' : opened;
    },

    /** Opens it with what the user has typed: her recovery phrase, or a password that she had before. */
    async openWith(kind: Secret, typed: string): Promise<'ok' | 'wrong' | 'error'> {
      const wrapped = kind === 'phrase' ? unopened?.wrapped_key_recovery : unopened?.wrapped_key;
      if (!unopened || !wrapped) return 'error';
      const opened = await openCopy(unopened, wrapped, [kind === 'phrase' ? normalizePhrase(typed) : typed]);
      if (opened === 'damaged') throw new Error('the copy is damaged');
      if (opened === 'wrong') return 'wrong';
      await take(unopened, opened);
      return 'ok';
    },
  };
}
