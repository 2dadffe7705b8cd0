import { inBackground } from '#/base/inBackground';
import { wait } from '#/base/wait';
import type { AccountRecords } from '../core/recordStore';
import type { KdfParams } from './keys';

/** The backup's state on this phone, stored in the encrypted record `backupState`. Keys and salts are hex text. */
export interface BackupState {
  enabled: boolean;
  /** The user has answered the question that follows the first saved person. */
  explained: boolean;
  /** Of the account's copy on the server, as this phone last wrote or opened it; 0 until it has done either. */
  version: number;
  wrappedKeyRecovery: string | null;
  masterKeyHex?: string;
  saltHex?: string;
  kdfParams?: KdfParams;
  /** Missing where only the recovery phrase opens the backup. */
  wrappedKey?: string;
  lastBackedUpAt?: number;
  /** The backup was switched off, and the server has not answered the deletion yet. */
  mustDeleteCopy?: boolean;
  /** Ids of people whom the user has blocked or no longer saves. No copy brings them back. */
  removed?: string[];
}

/** What opens the backup. */
export type Wraps = Partial<Pick<BackupState, 'wrappedKey' | 'wrappedKeyRecovery'>>;

const NOTHING: BackupState = { enabled: false, explained: false, version: 0, wrappedKeyRecovery: null };
const RECORD = 'backupState';
const READING_PAUSE_MS = 5000;

export type KeptState = ReturnType<typeof createBackupState>;

export function createBackupState(records: AccountRecords, onChange: () => void) {
  let state = NOTHING;
  let isLoaded = false;
  let isClosed = false;
  let lastTask: Promise<unknown> = Promise.resolve();

  function set(next: BackupState) {
    if (isClosed) return;
    state = next;
    inBackground(records.saveSecure(RECORD, state));
    onChange();
  }

  return {
    get state() {
      return state;
    },
    get isLoaded() {
      return isLoaded;
    },
    get isClosed() {
      return isClosed;
    },

    change: (changes: Partial<BackupState>) => set({ ...state, ...changes }),

    /** Forgets the keys at once. Whoever was removed stays so. */
    switchOff: (explained: boolean) => set({ ...NOTHING, explained, mustDeleteCopy: true, removed: state.removed }),

    /** Runs tasks that use the server one at a time. */
    inTurn<Result>(task: () => Promise<Result>): Promise<Result> {
      const done = lastTask.then(task, task);
      lastTask = done;
      return done;
    },

    /** Every wait of such a task: the backup may be switched off meanwhile, and then nothing may be stored any more. */
    async step<Result>(work: Promise<Result>): Promise<Result> {
      const result = await work;
      if (isClosed || state.mustDeleteCopy) throw new Error('the backup was switched off meanwhile');
      return result;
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
      state = { ...NOTHING, ...stored };
      isLoaded = true;
      return true;
    },

    close() {
      isClosed = true;
      records.close();
    },
  };
}
