import type { MessagesBackupSummary } from '#/api/backupState';
import { inBackground } from '#/inBackground';
import { bytesToHex, hexToBytes, sha256, utf8ToBytes } from '#/platform/crypto';
import { createStore } from '#/store';
import type { ChatEngine } from '../chat/engine';
import type { BackupPerson } from '../chat/records';
import { createWatch } from '../chat/store/watch';
import type { AccountRecords } from '../core/recordStore';
import type { TileSeams } from '../host/tileSeams';
import type { BackupClient, ServerBackupRecord } from './backupClient';
import { openBlob, sealBlob } from './blob';
import {
  DEFAULT_KDF_PARAMS,
  deriveWrappingKey,
  generateMasterKey,
  generateSalt,
  type KdfParams,
  safeParseParams,
  unwrapKey,
  wrapKey,
} from './keys';
import { normalizePhrase } from './phrase';
import { attempt, derivationOf, openCopy } from './serverCopy';
import { DEFAULT_UPLOAD_WINDOW, UploadScheduler } from './uploadScheduler';

/** The backup's state on this phone, stored in the encrypted record `backupState`. Keys and salts are hex text. */
interface BackupState {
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
const SETTLED = { attempted: undefined, mayReplaceCopy: undefined, hasNewWrap: undefined };
const RECORD = 'backupState';
const RESTORE_PAUSE = { minDelayMs: 5000, maxDelayMs: 15_000 };
const READING_PAUSE_MS = 5000;

export type RestorePhase = 'checking' | 'restoring' | 'phrase' | 'failed' | 'restored' | 'proceed';

interface BackupView {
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

interface BackupOptions {
  /** A handle of the backup's own: `close()` closes it. */
  records: AccountRecords;
  client: BackupClient;
  /** The messenger's session token. */
  session(): string | undefined;
  chats: Pick<ChatEngine, 'subscribe' | 'stored'> & {
    chat: Pick<ChatEngine['chat'], 'savedForBackup' | 'restorePeople'>;
  };
  seams(): Pick<TileSeams, 'getBackupPassword' | 'passwordChangedAt' | 'onBackupState'>;
  now?(): number;
  uploadWindow?: typeof DEFAULT_UPLOAD_WINDOW;
  restorePause?: typeof RESTORE_PAUSE;
}

interface Keys {
  masterKey: Uint8Array;
  salt: Uint8Array;
  params: KdfParams;
}

type Wraps = Partial<Pick<BackupState, 'wrappedKey' | 'wrappedKeyRecovery' | 'phraseOnly'>>;

const digest = (value: unknown) => bytesToHex(sha256(utf8ToBytes(JSON.stringify(value))));
const reasonOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

export type Backup = ReturnType<typeof createBackup>;

/** Backs up the saved people of one account. Create it after the chat engine has loaded them. */
export function createBackup(options: BackupOptions) {
  const { records, client, chats, seams, now = Date.now } = options;
  const watchPeople = createWatch<BackupPerson[]>();
  const readPeople = () => chats.chat.savedForBackup();
  const savedPeople = () => watchPeople(readPeople);

  let state = NOTHING;
  let isLoaded = false;
  let isClosed = false;
  /** The server's copy, after neither this phone's key nor the password has opened it. */
  let unopened: ServerBackupRecord | null = null;
  let lastSummary = '';

  const view = createStore<BackupView>({
    capable: seams().getBackupPassword !== undefined,
    enabled: false,
    hasRecoveryPhrase: false,
    phraseOnly: false,
    restorePhase: 'checking',
    restoreCount: 0,
    restoreHasRecovery: false,
    isAsking: false,
  });

  const uploads = new UploadScheduler(
    () => inTurn(async () => isDue() && upload()).catch(retryLater),
    options.uploadWindow ?? DEFAULT_UPLOAD_WINDOW,
  );
  const restores = new UploadScheduler(() => inBackground(inTurn(restore)), options.restorePause ?? RESTORE_PAUSE);

  /** Runs tasks that use keys or the server one at a time. */
  let lastWork: Promise<unknown> = Promise.resolve();
  /** Incremented when the backup is switched off. Tasks that started before that can no longer change the state. */
  let era = 0;
  let eraOfWork = 0;
  function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const run = () => {
      eraOfWork = era;
      return work();
    };
    const done = lastWork.then(run, run);
    lastWork = done;
    return done;
  }

  function put(next: BackupState) {
    state = next;
    inBackground(records.saveSecure(RECORD, state));
    view.patch({
      enabled: state.enabled,
      lastBackedUpAt: state.lastBackedUpAt,
      hasRecoveryPhrase: state.wrappedKeyRecovery !== null,
      phraseOnly: state.phraseOnly === true,
    });
    report();
  }

  /** Changes the state from within a task of `inTurn`. */
  function patch(changes: Partial<BackupState>) {
    if (isClosed || era !== eraOfWork) throw new Error('the backup was switched off meanwhile');
    put({ ...state, ...changes });
  }

  function report() {
    if (!isLoaded) return;
    const summary: MessagesBackupSummary = {
      enabled: state.enabled,
      savedCount: savedPeople().length,
      hasRecoveryPhrase: state.wrappedKeyRecovery !== null,
    };
    const text = JSON.stringify(summary);
    if (text === lastSummary) return;
    lastSummary = text;
    seams().onBackupState?.(summary);
  }

  const password = () => seams().getBackupPassword?.() || null;
  function token() {
    const session = options.session();
    if (!session || !seams().getBackupPassword) throw new Error('not signed in');
    return session;
  }

  const contentOf = (people: readonly BackupPerson[], { wrappedKey, wrappedKeyRecovery }: Wraps) =>
    digest([people, wrappedKey ?? null, wrappedKeyRecovery ?? null]);

  /** An upload or a deletion is outstanding. */
  const isDue = () => state.mustDeleteCopy || (state.enabled && state.sent !== contentOf(savedPeople(), state));

  /** Opens the first question and schedules an upload, where either is due. */
  function look() {
    if (!isLoaded || isClosed || !seams().getBackupPassword) return;
    const people = savedPeople();
    const isReplaceable = !unopened || state.mayReplaceCopy === true;
    const canLock = state.wrappedKey !== undefined || state.phraseOnly || (password() !== null && isReplaceable);
    if (people.length > 0 && !state.explained && canLock && !view.get().isAsking) view.patch({ isAsking: true });
    if (isDue()) uploads.schedule();
    report();
  }

  function retryLater(error: unknown) {
    if (isClosed) return;
    console.warn('[backup] upload failed:', reasonOf(error));
    look();
  }

  function heldKeys(): Keys | null {
    const { masterKeyHex, saltHex, kdfParams } = state;
    if (!masterKeyHex || !saltHex || !kdfParams) return null;
    return { masterKey: hexToBytes(masterKeyHex), salt: hexToBytes(saltHex), params: kdfParams };
  }

  const lock = async ({ masterKey, salt, params }: Keys, secret: string) =>
    wrapKey(masterKey, await deriveWrappingKey(secret, salt, params));

  /** The keys, with at least one wrap for them. Null when a wrap is missing and the password is not in memory. */
  async function readyKeys(): Promise<Keys | null> {
    const held = heldKeys();
    if (held && (state.wrappedKey || state.phraseOnly)) return held;
    const secret = password();
    if (!secret) return null;
    const keys: Keys = {
      masterKey: state.masterKeyHex ? hexToBytes(state.masterKeyHex) : generateMasterKey(),
      salt: state.saltHex ? hexToBytes(state.saltHex) : generateSalt(),
      params: state.kdfParams ?? DEFAULT_KDF_PARAMS,
    };
    const wrappedKey = await lock(keys, secret);
    patch({
      masterKeyHex: bytesToHex(keys.masterKey),
      saltHex: bytesToHex(keys.salt),
      kdfParams: keys.params,
      wrappedKey,
    });
    return keys;
  }

  /** Adopts the keys and wraps of a copy that has just been opened. */
  function takeOver(copy: ServerBackupRecord, masterKey: Uint8Array, wraps: Wraps = {}) {
    unopened = null;
    patch({
      enabled: true,
      explained: true,
      masterKeyHex: bytesToHex(masterKey),
      saltHex: copy.salt,
      kdfParams: safeParseParams(copy.kdf_params),
      wrappedKey: copy.wrapped_key ?? undefined,
      wrappedKeyRecovery: copy.wrapped_key_recovery ?? null,
      phraseOnly: !copy.wrapped_key,
      version: copy.version,
      mayReplaceCopy: undefined,
      sent: undefined,
      ...wraps,
    });
  }

  /** Resolves when the people are stored. The copy's keys are adopted after that, since they end further restores. */
  async function restorePeople(people: BackupPerson[]): Promise<number> {
    patch({ explained: true });
    const count = chats.chat.restorePeople(people);
    await chats.stored();
    return count;
  }

  /**
   * Whether the next upload may replace this copy. A copy that this phone has neither written nor opened is opened and
   * merged first. One that cannot be opened is kept, unless the user chose "Start with nobody".
   */
  async function mayReplace(copy: ServerBackupRecord | null): Promise<boolean> {
    if (!copy) return true;
    if (state.attempted === digest(copy.ciphertext)) {
      patch({ version: copy.version });
      return true;
    }
    const own = heldKeys();
    const people = own && attempt(() => openBlob(copy.ciphertext, own.masterKey));
    if (own && people) {
      if (state.version === 0) await restorePeople(people);
      if (!derivationOf(copy)) patch({ version: copy.version });
      else if (copy.wrapped_key && state.hasNewWrap) takeOver(copy, own.masterKey, { wrappedKey: state.wrappedKey });
      else takeOver(copy, own.masterKey);
      return true;
    }
    const secret = password();
    const opened = secret && copy.wrapped_key ? await openCopy(copy, copy.wrapped_key, secret) : 'wrong';
    if (typeof opened === 'object') {
      await restorePeople(opened.people);
      takeOver(copy, opened.masterKey);
      return true;
    }
    if (!state.mayReplaceCopy) {
      unopened = copy;
      return false;
    }
    patch({ version: copy.version });
    return true;
  }

  async function deleteCopy() {
    await client.deleteBackup(token());
    patch({ mustDeleteCopy: undefined });
  }

  /** Uploads the saved people. The wraps that `change` makes are stored only after the server has accepted them. */
  async function upload(change?: (keys: Keys) => Promise<Wraps>): Promise<boolean> {
    if (state.mustDeleteCopy) await deleteCopy();
    if (!state.enabled) return false;
    const session = token();
    if (state.version === 0 && !(await mayReplace(await client.getBackup(session)))) return false;
    for (let attempts = 0; attempts < 2; attempts++) {
      const keys = await readyKeys();
      if (!keys) return false;
      const changes = await change?.(keys);
      const wraps = { ...state, ...changes };
      const people = savedPeople();
      const ciphertext = sealBlob(people, keys.masterKey);
      patch({ attempted: digest(ciphertext), sent: undefined });
      const answer = await client.putBackup(session, {
        ciphertext,
        wrapped_key: wraps.wrappedKey ?? null,
        wrapped_key_recovery: wraps.wrappedKeyRecovery,
        salt: bytesToHex(keys.salt),
        kdf_params: JSON.stringify(keys.params),
        version: state.version + 1,
      });
      if (answer.result === 'ok') {
        const { version } = answer;
        const sent = contentOf(people, wraps);
        patch({ ...changes, ...SETTLED, version, sent, lastBackedUpAt: now() });
        look();
        return true;
      }
      if (!(await mayReplace(await client.getBackup(session)))) return false;
    }
    throw new Error('the server held a newer copy twice');
  }

  /** True when the server has accepted the change. After a failure the old wraps remain in use. */
  const uploadChange = (what: string, change: (keys: Keys) => Promise<Wraps>) =>
    inTurn(() => upload(change)).catch((error) => {
      console.warn(`[backup] ${what} failed:`, reasonOf(error));
      look();
      return false;
    });

  const showPhase = (restorePhase: RestorePhase, more: Partial<BackupView> = {}) => {
    // Once the messenger is open, a later restore shows no page.
    if (view.get().restorePhase !== 'proceed') view.patch({ restorePhase, ...more });
  };

  function keepUnopened(copy: ServerBackupRecord, phase: 'phrase' | 'failed', restoreHasRecovery: boolean) {
    unopened = copy;
    showPhase(phase, { restoreHasRecovery });
  }

  async function restoreCopy() {
    if (state.mustDeleteCopy) await deleteCopy();
    const copy = await client.getBackup(token());
    if (!copy) {
      showPhase('proceed');
      // The wrap is made now: after a restart the password is no longer in memory.
      await readyKeys();
      return;
    }
    const hasRecovery = !!copy.wrapped_key_recovery;
    if (!derivationOf(copy)) return keepUnopened(copy, 'failed', false);
    if (!copy.wrapped_key) return keepUnopened(copy, hasRecovery ? 'phrase' : 'failed', hasRecovery);
    const secret = password();
    if (!secret) return showPhase('proceed');
    const opened = await openCopy(copy, copy.wrapped_key, secret);
    if (opened === 'damaged') return keepUnopened(copy, 'failed', false);
    if (opened === 'wrong') return keepUnopened(copy, 'failed', hasRecovery);
    const restoreCount = await restorePeople(opened.people);
    takeOver(copy, opened.masterKey);
    showPhase('restored', { restoreCount });
  }

  /** Restores the saved people on a phone that has no key for the copy. */
  async function restore() {
    const isNew = !state.masterKeyHex || state.mayReplaceCopy;
    if (!isNew || !options.session() || !seams().getBackupPassword) return showPhase('proceed');
    showPhase('restoring');
    try {
      await restoreCopy();
    } catch (error) {
      if (isClosed) return;
      console.warn('[backup] restore failed:', reasonOf(error));
      showPhase('proceed');
      restores.schedule();
    }
  }

  /** Makes a new wrap when the password in memory does not open the stored one. */
  async function followPassword() {
    const { passwordChangedAt = 0 } = seams();
    const secret = password();
    const keys = heldKeys();
    const { wrappedKey } = state;
    if (secret && keys && wrappedKey && !state.phraseOnly) {
      const wrappingKey = await deriveWrappingKey(secret, keys.salt, keys.params);
      if (!attempt(() => unwrapKey(wrappedKey, wrappingKey))) {
        patch({ wrappedKey: wrapKey(keys.masterKey, wrappingKey), hasNewWrap: true });
        await upload();
      }
    }
    if (passwordChangedAt > (state.lastPwChangeHandled ?? 0)) patch({ lastPwChangeHandled: passwordChangedAt });
  }

  /** Everything that needs the account password, which is in memory only until the next restart. */
  async function usePassword() {
    await restore();
    await followPassword();
  }

  async function load() {
    let stored: BackupState | null | undefined;
    while (stored === undefined && !isClosed) {
      stored = await records.loadSecure<BackupState>(RECORD).catch(() => undefined);
      if (stored !== undefined) break;
      // The key of the encrypted records cannot be read yet. The messenger opens, and loading is tried again.
      showPhase('proceed');
      await new Promise<void>((resolve) => setTimeout(resolve, READING_PAUSE_MS));
    }
    if (isClosed) return;
    if (stored) state = { ...NOTHING, ...stored };
    isLoaded = true;
    view.patch({
      enabled: state.enabled,
      lastBackedUpAt: state.lastBackedUpAt,
      hasRecoveryPhrase: state.wrappedKeyRecovery !== null,
      phraseOnly: state.phraseOnly === true,
    });
    const isPasswordUsed = inTurn(usePassword).catch(retryLater);
    for (const change of waiting.splice(0)) change();
    await isPasswordUsed;
    look();
  }

  /** Changes that the user makes before the stored state has been read. They would overwrite it. */
  const waiting: (() => void)[] = [];
  function whenLoaded(change: () => void) {
    if (isLoaded) change();
    else waiting.push(change);
  }

  let lastPeople: BackupPerson[] | undefined;
  const stopWatching = chats.subscribe(() => {
    const people = savedPeople();
    if (people === lastPeople) return;
    lastPeople = people;
    look();
  });
  inBackground(load());

  return {
    get: view.get,
    subscribe: view.subscribe,

    actions: {
      enableBackup() {
        whenLoaded(() => {
          view.patch({ isAsking: false });
          put({ ...state, enabled: true, explained: true });
          inTurn(() => upload()).catch(retryLater);
        });
      },

      declineBackup() {
        view.patch({ isAsking: false });
        put({ ...state, enabled: false, explained: true });
      },

      /** Also deletes the copy on the server. A deletion that fails is repeated later. */
      disableBackup() {
        whenLoaded(() => {
          era++;
          uploads.cancel();
          view.patch({ isAsking: false });
          put({ ...NOTHING, explained: true, mustDeleteCopy: true });
          inTurn(async () => {
            if (state.mustDeleteCopy) await deleteCopy();
            await readyKeys();
          }).catch(retryLater);
        });
      },

      /** True when the server's copy opens with this phrase. It replaces an earlier phrase. */
      setRecoveryPhrase: (phrase: string) =>
        uploadChange('set recovery phrase', async (keys) => ({
          wrappedKeyRecovery: await lock(keys, normalizePhrase(phrase)),
        })),

      /** True when the server's copy no longer opens with the password. */
      async switchToPhraseOnly() {
        if (!state.wrappedKeyRecovery) return false;
        return uploadChange('phrase only', async () => ({ phraseOnly: true, wrappedKey: undefined }));
      },

      async addPasswordUnlock() {
        const secret = password();
        if (!secret) return false;
        return uploadChange('password unlock', async (keys) => ({
          phraseOnly: false,
          wrappedKey: await lock(keys, secret),
        }));
      },

      restoreWithPhrase(phrase: string): Promise<'ok' | 'wrong' | 'error'> {
        return inTurn(async () => {
          const copy = unopened;
          if (!copy?.wrapped_key_recovery || !options.session()) return 'error' as const;
          const opened = await openCopy(copy, copy.wrapped_key_recovery, normalizePhrase(phrase));
          if (opened === 'wrong') return 'wrong' as const;
          if (opened === 'damaged') throw new Error('the copy is damaged');
          const restoreCount = await restorePeople(opened.people);
          // A password wrap in this copy belongs to a password that has been reset.
          takeOver(copy, opened.masterKey, { wrappedKey: undefined });
          showPhase('restored', { restoreCount });
          await readyKeys();
          look();
          return 'ok' as const;
        }).catch((error) => {
          console.warn('[backup] phrase restore failed:', reasonOf(error));
          return 'error' as const;
        });
      },

      /** Leaves the pages of the restore. Leaving without a restore lets the next backup replace the copy. */
      finishRestore() {
        const hasGivenUp = ['phrase', 'failed'].includes(view.get().restorePhase);
        showPhase('proceed');
        if (!hasGivenUp) return;
        put({ ...state, mayReplaceCopy: true });
        inTurn(readyKeys).catch(retryLater);
      },
    },

    /** The password was changed in the main app. */
    onPasswordChange() {
      if (isLoaded) inTurn(usePassword).catch(retryLater);
    },

    close() {
      isClosed = true;
      stopWatching();
      uploads.cancel();
      restores.cancel();
      records.close();
    },
  };
}
