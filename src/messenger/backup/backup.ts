import type { MessagesBackupSummary } from '#/api/backupState';
import { inBackground, reasonOf } from '#/inBackground';
import { bytesToHex, hexToBytes, sha256, utf8ToBytes } from '#/platform/crypto';
import type { ChatEngine } from '../chat/engine';
import type { BackupPerson } from '../chat/records';
import { createWatch } from '../chat/store/watch';
import type { AccountRecords } from '../core/recordStore';
import type { TileSeams } from '../seams/tileSeams';
import type { BackupClient, ServerBackupRecord } from './backupClient';
import { type BackupState, type BackupView, createBackupState, type RestorePhase } from './backupState';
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

const SETTLED = { attempted: undefined, mayReplaceCopy: undefined, hasNewWrap: undefined };
const RESTORE_PAUSE = { minDelayMs: 5000, maxDelayMs: 15_000 };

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

export type Backup = ReturnType<typeof createBackup>;

/** Backs up the saved people of one account. Create it after the chat engine has loaded them. */
export function createBackup(options: BackupOptions) {
  const { records, client, chats, seams, now = Date.now } = options;
  const watchPeople = createWatch<BackupPerson[]>();
  const readPeople = () => chats.chat.savedForBackup();
  const savedPeople = () => watchPeople(readPeople);

  const kept = createBackupState(records, seams().getBackupPassword !== undefined, report);
  const { view, inTurn, put, patch } = kept;
  /** The server's copy, after neither this phone's key nor the password has opened it. */
  let unopened: ServerBackupRecord | null = null;
  let lastSummary = '';

  const uploads = new UploadScheduler(
    () => inTurn(async () => isDue() && upload()).catch(retryLater),
    options.uploadWindow ?? DEFAULT_UPLOAD_WINDOW,
  );
  const restores = new UploadScheduler(() => inBackground(inTurn(restore)), options.restorePause ?? RESTORE_PAUSE);

  function report() {
    if (!kept.isLoaded) return;
    const summary: MessagesBackupSummary = {
      enabled: kept.state.enabled,
      savedCount: savedPeople().length,
      hasRecoveryPhrase: kept.state.wrappedKeyRecovery !== null,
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
  const isDue = () =>
    kept.state.mustDeleteCopy || (kept.state.enabled && kept.state.sent !== contentOf(savedPeople(), kept.state));

  /** Opens the first question and schedules an upload, where either is due. */
  function look() {
    if (!kept.isLoaded || kept.isClosed || !seams().getBackupPassword) return;
    const people = savedPeople();
    const isReplaceable = !unopened || kept.state.mayReplaceCopy === true;
    const canLock =
      kept.state.wrappedKey !== undefined || kept.state.phraseOnly || (password() !== null && isReplaceable);
    if (people.length > 0 && !kept.state.explained && canLock && !view.get().isAsking) view.patch({ isAsking: true });
    if (isDue()) uploads.schedule();
    report();
  }

  function retryLater(error: unknown) {
    if (kept.isClosed) return;
    console.warn('[backup] upload failed:', reasonOf(error));
    look();
  }

  function heldKeys(): Keys | null {
    const { masterKeyHex, saltHex, kdfParams } = kept.state;
    if (!masterKeyHex || !saltHex || !kdfParams) return null;
    return { masterKey: hexToBytes(masterKeyHex), salt: hexToBytes(saltHex), params: kdfParams };
  }

  const lock = async ({ masterKey, salt, params }: Keys, secret: string) =>
    wrapKey(masterKey, await deriveWrappingKey(secret, salt, params));

  /** The keys, with at least one wrap for them. Null when a wrap is missing and the password is not in memory. */
  async function readyKeys(): Promise<Keys | null> {
    const held = heldKeys();
    if (held && (kept.state.wrappedKey || kept.state.phraseOnly)) return held;
    const secret = password();
    if (!secret) return null;
    const keys: Keys = {
      masterKey: kept.state.masterKeyHex ? hexToBytes(kept.state.masterKeyHex) : generateMasterKey(),
      salt: kept.state.saltHex ? hexToBytes(kept.state.saltHex) : generateSalt(),
      params: kept.state.kdfParams ?? DEFAULT_KDF_PARAMS,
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
    if (kept.state.attempted === digest(copy.ciphertext)) {
      patch({ version: copy.version });
      return true;
    }
    const own = heldKeys();
    const people = own && attempt(() => openBlob(copy.ciphertext, own.masterKey));
    if (own && people) {
      if (kept.state.version === 0) await restorePeople(people);
      if (!derivationOf(copy)) patch({ version: copy.version });
      else if (copy.wrapped_key && kept.state.hasNewWrap)
        takeOver(copy, own.masterKey, { wrappedKey: kept.state.wrappedKey });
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
    if (!kept.state.mayReplaceCopy) {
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
    if (kept.state.mustDeleteCopy) await deleteCopy();
    if (!kept.state.enabled) return false;
    const session = token();
    if (kept.state.version === 0 && !(await mayReplace(await client.getBackup(session)))) return false;
    for (let attempts = 0; attempts < 2; attempts++) {
      const keys = await readyKeys();
      if (!keys) return false;
      const changes = await change?.(keys);
      const wraps = { ...kept.state, ...changes };
      const people = savedPeople();
      const ciphertext = sealBlob(people, keys.masterKey);
      patch({ attempted: digest(ciphertext), sent: undefined });
      const answer = await client.putBackup(session, {
        ciphertext,
        wrapped_key: wraps.wrappedKey ?? null,
        wrapped_key_recovery: wraps.wrappedKeyRecovery,
        salt: bytesToHex(keys.salt),
        kdf_params: JSON.stringify(keys.params),
        version: kept.state.version + 1,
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
    if (kept.state.mustDeleteCopy) await deleteCopy();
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
    const isNew = !kept.state.masterKeyHex || kept.state.mayReplaceCopy;
    if (!isNew || !options.session() || !seams().getBackupPassword) return showPhase('proceed');
    showPhase('restoring');
    try {
      await restoreCopy();
    } catch (error) {
      if (kept.isClosed) return;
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
    const { wrappedKey } = kept.state;
    if (secret && keys && wrappedKey && !kept.state.phraseOnly) {
      const wrappingKey = await deriveWrappingKey(secret, keys.salt, keys.params);
      if (!attempt(() => unwrapKey(wrappedKey, wrappingKey))) {
        patch({ wrappedKey: wrapKey(keys.masterKey, wrappingKey), hasNewWrap: true });
        await upload();
      }
    }
    if (passwordChangedAt > (kept.state.lastPwChangeHandled ?? 0)) patch({ lastPwChangeHandled: passwordChangedAt });
  }

  /** Everything that needs the account password, which is in memory only until the next restart. */
  async function usePassword() {
    await restore();
    await followPassword();
  }

  async function load() {
    // While the key of the encrypted records cannot be read, the messenger opens, and loading is tried again.
    if (!(await kept.load(() => showPhase('proceed')))) return;
    const isPasswordUsed = inTurn(usePassword).catch(retryLater);
    kept.runWaiting();
    await isPasswordUsed;
    look();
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
        kept.whenLoaded(() => {
          view.patch({ isAsking: false });
          put({ enabled: true, explained: true });
          inTurn(() => upload()).catch(retryLater);
        });
      },

      declineBackup() {
        view.patch({ isAsking: false });
        put({ enabled: false, explained: true });
      },

      /** Also deletes the copy on the server. A deletion that fails is repeated later. */
      disableBackup() {
        kept.whenLoaded(() => {
          uploads.cancel();
          view.patch({ isAsking: false });
          kept.switchOff();
          inTurn(async () => {
            if (kept.state.mustDeleteCopy) await deleteCopy();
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
        if (!kept.state.wrappedKeyRecovery) return false;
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
        put({ mayReplaceCopy: true });
        inTurn(readyKeys).catch(retryLater);
      },
    },

    /** The password was changed in the main app. */
    onPasswordChange() {
      if (kept.isLoaded) inTurn(usePassword).catch(retryLater);
    },

    close() {
      stopWatching();
      uploads.cancel();
      restores.cancel();
      kept.close();
    },
  };
}
