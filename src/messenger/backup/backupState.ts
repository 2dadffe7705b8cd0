import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { wait } from '#/base/wait';
import type { AccountRecords } from '../core/recordStore';
import type { KdfParams } from './keys';

/** The backup's state on this phone, stored in the encrypted record `backupState`. Keys and salts are hex text. */
export interface BackupState {
  enabled: boolean;
  /** The user has answered the question that follows the first saved person. */
  explained: boolean;
  /** Version of the last server record that this phone wrote or opened. */
  version: number;
  wrappedKeyRecovery: string | null;
  masterKeyHex?: string;
  saltHex?: string;
  kdfParams?: KdfParams;
  wrappedKey?: string;
  phraseOnly?: boolean;
  lastBackedUpAt?: number;
  lastPwChangeHandled?: number;
  /** What the server had of this account was opened here, or was nothing. Until then each start tries to restore it. */
  hasMetCopy?: boolean;
  /** The server's copy as this phone last wrote or opened it, see `idOf`; null when there was none. */
  knownCopy?: string | null;
  /** The copy that this phone sent last, as long as nobody knows whether it has arrived. */
  attemptedCopy?: string;
  /** The copy that the user gave up with "Start with nobody". Only this one is replaced unopened. */
  givenUpCopy?: string;
  /** A copy that nothing can open, and when it was first read so. */
  damagedCopy?: { id: string; since: number };
  /** The backup was switched off, and the server has not confirmed the deletion yet. */
  mustDeleteCopy?: boolean;
  /** `wrappedKey` belongs to a new password and has not been uploaded yet. */
  hasNewWrap?: boolean;
  /** Digest of the people and wraps in the server's copy. Another one means that an upload is due. */
  sent?: string;
  /** Ids of people whom the user has blocked or no longer saves. No copy brings them back. */
  removed?: string[];
}

const NOTHING: BackupState = { enabled: false, explained: false, version: 0, wrappedKeyRecovery: null };
const RECORD = 'backupState';
const READING_PAUSE_MS = 5000;

export type RestorePhase = 'checking' | 'restoring' | 'phrase' | 'failed' | 'restored' | 'proceed';

/** What screens show of the backup. */
export interface BackupView {
  capable: boolean;
  enabled: boolean;
  lastBackedUpAt?: number;
  hasRecoveryPhrase: boolean;
  phraseOnly: boolean;
  /** Nothing is backed up before the user signs in again: the password is in memory only until the next start. */
  needsPassword: boolean;
  /** The server cannot be asked whether it has a copy, and this phone has never met one. */
  isUnknown: boolean;
  restorePhase: RestorePhase;
  restoreCount: number;
  restoreHasRecovery: boolean;
  /** The restore has failed since the copy itself is damaged, and not for its password. */
  isCopyDamaged: boolean;
  /** The question that follows the first saved person is open. */
  isAsking: boolean;
}

export type KeptState = ReturnType<typeof createBackupState>;

/** Keeps the backup's state: stored, shown to screens, and changed by one task at a time. */
export function createBackupState(records: AccountRecords, capable: boolean, onChange: () => void) {
  let state = NOTHING;
  let isLoaded = false;
  let isClosed = false;

  const view = createStore<BackupView>({
    capable,
    enabled: false,
    hasRecoveryPhrase: false,
    phraseOnly: false,
    needsPassword: false,
    isUnknown: false,
    restorePhase: 'checking',
    restoreCount: 0,
    restoreHasRecovery: false,
    isCopyDamaged: false,
    isAsking: false,
  });
  const show = () =>
    view.patch({
      enabled: state.enabled,
      lastBackedUpAt: state.lastBackedUpAt,
      hasRecoveryPhrase: state.wrappedKeyRecovery !== null,
      phraseOnly: state.phraseOnly === true,
    });

  let lastTask: Promise<unknown> = Promise.resolve();
  /** Incremented when the backup is switched off. Tasks that started before that can no longer change the state. */
  let era = 0;
  let eraOfTask = 0;

  /** Changes that the user makes before the stored state has been read. They would overwrite it. */
  const waiting: (() => void)[] = [];

  function change(changes: Partial<BackupState>) {
    state = { ...state, ...changes };
    inBackground(records.saveSecure(RECORD, state));
    show();
    onChange();
  }

  return {
    view,
    get state() {
      return state;
    },
    get isLoaded() {
      return isLoaded;
    },
    get isClosed() {
      return isClosed;
    },

    /** Runs tasks that use keys or the server one at a time. */
    inTurn<Result>(task: () => Promise<Result>): Promise<Result> {
      const run = () => {
        eraOfTask = era;
        return task();
      };
      const done = lastTask.then(run, run);
      lastTask = done;
      return done;
    },

    /** For what the user decides: holds at once, whatever task is under way. */
    changeAtOnce: change,

    /** For tasks of `inTurn`: fails when the backup was switched off since the task began. */
    changeInTask(changes: Partial<BackupState>) {
      if (isClosed || era !== eraOfTask) throw new Error('the backup was switched off meanwhile');
      change(changes);
    },

    /**
     * Tasks that are under way can no longer change the state. The keys stay until they have opened the copy once more:
     * it is deleted when its people are here. In a wipe both go at once.
     */
    switchOff(isWipe: boolean) {
      era++;
      const { removed, knownCopy, attemptedCopy, masterKeyHex, saltHex, kdfParams, wrappedKey } = state;
      state = { ...NOTHING, removed };
      const left = isWipe ? { knownCopy, attemptedCopy } : { masterKeyHex, saltHex, kdfParams, wrappedKey };
      change({ ...left, explained: true, hasMetCopy: isWipe, mustDeleteCopy: true });
    },

    whenLoaded(decide: () => void) {
      if (isLoaded) decide();
      else waiting.push(decide);
    },

    /** Runs what waited for the stored state. */
    runWaiting() {
      for (const decide of waiting.splice(0)) decide();
    },

    /** Reads the stored state; `onRefusal` is called each time that its key cannot be read yet. False once closed. */
    async load(onRefusal: () => void): Promise<boolean> {
      let stored: BackupState | null | undefined;
      while (!isClosed) {
        stored = await records.loadSecure<BackupState>(RECORD).catch(() => undefined);
        if (stored !== undefined) break;
        onRefusal();
        await wait(READING_PAUSE_MS);
      }
      if (isClosed) return false;
      if (stored) state = { ...NOTHING, ...stored };
      // Earlier versions kept a key only once they had looked at the copy.
      if (stored?.masterKeyHex) state = { hasMetCopy: true, ...state };
      isLoaded = true;
      show();
      return true;
    },

    close() {
      isClosed = true;
      records.close();
    },
  };
}
