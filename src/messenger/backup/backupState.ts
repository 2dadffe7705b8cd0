import { inBackground } from '#/inBackground';
import { createStore } from '#/store';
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
  /** The user chose "Start with nobody": an upload may replace a copy that this phone never opened. */
  mayReplaceCopy?: boolean;
  /** The backup was switched off, and the server has not confirmed the deletion yet. */
  mustDeleteCopy?: boolean;
  /** `wrappedKey` belongs to a new password and has not been uploaded yet. */
  hasNewWrap?: boolean;
  /** Digest of the people and wraps in the last successful upload. A different one means that an upload is due. */
  sent?: string;
  /** Digest of the ciphertext last sent without an answer. It tells this phone's own copy from another one. */
  attempted?: string;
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
  restorePhase: RestorePhase;
  restoreCount: number;
  restoreHasRecovery: boolean;
  /** The question that follows the first saved person is open. */
  isAsking: boolean;
}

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
    restorePhase: 'checking',
    restoreCount: 0,
    restoreHasRecovery: false,
    isAsking: false,
  });
  const show = () =>
    view.patch({
      enabled: state.enabled,
      lastBackedUpAt: state.lastBackedUpAt,
      hasRecoveryPhrase: state.wrappedKeyRecovery !== null,
      phraseOnly: state.phraseOnly === true,
    });

  let lastWork: Promise<unknown> = Promise.resolve();
  /** Incremented when the backup is switched off. Tasks that started before that can no longer change the state. */
  let era = 0;
  let eraOfWork = 0;

  /** Changes that the user makes before the stored state has been read. They would overwrite it. */
  const waiting: (() => void)[] = [];

  function put(changes: Partial<BackupState>) {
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
    inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
      const run = () => {
        eraOfWork = era;
        return work();
      };
      const done = lastWork.then(run, run);
      lastWork = done;
      return done;
    },

    /** Changes the state at the user's wish. */
    put,

    /** Changes the state from within a task of `inTurn`. */
    patch(changes: Partial<BackupState>) {
      if (isClosed || era !== eraOfWork) throw new Error('the backup was switched off meanwhile');
      put(changes);
    },

    /** Forgets all keys. Tasks that are under way can no longer change the state. */
    switchOff() {
      era++;
      state = NOTHING;
      put({ explained: true, mustDeleteCopy: true });
    },

    whenLoaded(change: () => void) {
      if (isLoaded) change();
      else waiting.push(change);
    },

    /** Runs what waited for the stored state. */
    runWaiting() {
      for (const change of waiting.splice(0)) change();
    },

    /** Reads the stored state; `onRefusal` is called each time that its key cannot be read yet. False once closed. */
    async load(onRefusal: () => void): Promise<boolean> {
      let stored: BackupState | null | undefined;
      while (!isClosed) {
        stored = await records.loadSecure<BackupState>(RECORD).catch(() => undefined);
        if (stored !== undefined) break;
        onRefusal();
        await new Promise<void>((resolve) => setTimeout(resolve, READING_PAUSE_MS));
      }
      if (isClosed) return false;
      if (stored) state = { ...NOTHING, ...stored };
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
