import type { MessagesBackupSummary } from '#/api/backupState';
import { inBackground } from '#/base/inBackground';
import { log } from '#/base/log';
import { createStore } from '#/base/store';
import type { AccountRecords } from '../core/recordStore';
import type { TileSeams } from '../seams/tileSeams';
import type { BackupClient } from './backupClient';
import { createBackupState, type Wraps } from './backupState';
import { type Keys, lockKey } from './keys';
import { createPeople, type PeopleInChats } from './people';
import { normalizePhrase } from './phrase';
import { createServerCopy, type Unlocking } from './serverCopy';
import { DEFAULT_UPLOAD_WINDOW, UploadScheduler } from './uploadScheduler';

type RestorePhase = 'checking' | 'restoring' | 'phrase' | 'failed' | 'restored' | 'proceed';

/** What screens show of the backup. */
interface BackupView {
  capable: boolean;
  enabled: boolean;
  lastBackedUpAt?: number;
  hasRecoveryPhrase: boolean;
  phraseOnly: boolean;
  /** Nothing can lock a backup before the next sign-in: the password is in memory only until the app ends. */
  needsPassword: boolean;
  /** The server has a copy that was not opened here. */
  isCopyLocked: boolean;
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
  chats: PeopleInChats;
  seams(): Pick<TileSeams, 'getBackupPassword' | 'onBackupState'>;
  uploadWindow?: typeof DEFAULT_UPLOAD_WINDOW;
}

export type Backup = ReturnType<typeof createBackup>;

/** Backs up the saved people of one account. Create it after the chat engine has loaded them. */
export function createBackup(options: BackupOptions) {
  const { records, client, session, chats, seams } = options;
  const capable = seams().getBackupPassword !== undefined;
  const kept = createBackupState(records, show);
  const people = createPeople(chats, kept);
  const password = () => seams().getBackupPassword?.() || undefined;
  const copy = createServerCopy({ kept, people, client, session, password });
  const view = createStore<BackupView>({
    capable,
    enabled: false,
    hasRecoveryPhrase: false,
    phraseOnly: false,
    needsPassword: false,
    isCopyLocked: false,
    restorePhase: 'checking',
    restoreCount: 0,
    restoreHasRecovery: false,
    isAsking: false,
  });
  const uploads = new UploadScheduler(() => inBackground(run('upload')), options.uploadWindow ?? DEFAULT_UPLOAD_WINDOW);
  let lastSummary = '';

  function show() {
    if (!kept.isLoaded || kept.isClosed) return;
    const { enabled, explained, lastBackedUpAt, wrappedKey, wrappedKeyRecovery } = kept.state;
    const savedCount = people.saved().length;
    const hasRecoveryPhrase = wrappedKeyRecovery !== null;
    const isOpen = view.get().restorePhase === 'proceed';
    view.patch({
      enabled,
      lastBackedUpAt,
      hasRecoveryPhrase,
      phraseOnly: hasRecoveryPhrase && !wrappedKey,
      needsPassword: !copy.canLock(),
      isCopyLocked: copy.isLocked,
      isAsking: capable && isOpen && savedCount > 0 && !explained && !copy.unopened,
    });
    const summary: MessagesBackupSummary = { enabled, savedCount, hasRecoveryPhrase };
    const text = JSON.stringify(summary);
    if (text === lastSummary) return;
    lastSummary = text;
    seams().onBackupState?.(summary);
  }

  /** After a change of the people, and after each run. */
  function look() {
    if (!kept.isLoaded || kept.isClosed) return;
    people.noteRemoved();
    show();
    if (kept.state.enabled && copy.canLock() && copy.hasNews()) uploads.schedule();
  }

  /** Brings the copy and this phone together. After a failure the upload timer tries again. */
  async function run(what: string, change?: (keys: Keys) => Promise<Wraps>): Promise<boolean> {
    uploads.cancel();
    if (!capable) return false;
    try {
      return await kept.inTurn(() => copy.sync(change));
    } catch (error) {
      if (kept.isClosed) return false;
      log.warn('backup', `${what} failed`, error);
      uploads.schedule();
      return false;
    } finally {
      look();
    }
  }

  function showPhase(restorePhase: RestorePhase) {
    view.patch({ restorePhase });
    look();
  }

  function showRestored(countBefore: number) {
    view.patch({ restoreCount: copy.restoreCount });
    showPhase(people.saved().length > countBefore ? 'restored' : 'proceed');
  }

  /** True where the copy does not open by itself, and a page asks for what opens it. */
  function askForSecret(): boolean {
    const { unopened } = copy;
    if (!unopened) return false;
    view.patch({ restoreHasRecovery: !!unopened.wrapped_key_recovery });
    showPhase(unopened.wrapped_key ? 'failed' : 'phrase');
    return true;
  }

  async function restore() {
    const countBefore = people.saved().length;
    if (view.get().restorePhase === 'checking') showPhase('restoring');
    await run('restore');
    // No page comes over a messenger that is open.
    if (view.get().restorePhase === 'restoring' && !askForSecret()) showRestored(countBefore);
  }

  async function start(): Promise<boolean> {
    // While the key of the encrypted records cannot be read, the messenger opens, and loading is tried again.
    if (!(await kept.load(() => view.patch({ restorePhase: 'proceed' })))) return false;
    if (kept.state.version === 0) {
      inBackground(restore());
      return true;
    }
    showPhase('proceed');
    // Once the app has ended, nobody knows a new password: the copy follows it at once.
    if (password()) inBackground(run('upload'));
    else uploads.schedule();
    return true;
  }

  const loaded = start();
  const whenLoaded = (act: () => unknown) => inBackground(loaded.then((isLoaded) => isLoaded && act()));
  const stopFollowing = people.follow(look);

  function switchOff(explained: boolean) {
    copy.remove(explained);
    inBackground(run('deletion'));
  }

  const restoreWith = (what: string, unlock: () => Promise<Unlocking>): Promise<Unlocking> =>
    kept
      .inTurn(async () => {
        const countBefore = people.saved().length;
        const answer = await unlock();
        if (answer !== 'ok') return answer;
        showRestored(countBefore);
        // The copy gets a wrap for the present password.
        inBackground(run('upload'));
        return answer;
      })
      .catch((error) => {
        log.warn('backup', `${what} restore failed`, error);
        return 'error';
      });

  return {
    get: view.get,
    subscribe: view.subscribe,

    actions: {
      enableBackup() {
        whenLoaded(async () => {
          kept.change({ enabled: true, explained: true });
          await run('upload');
          askForSecret();
        });
      },

      /** The copy that was not unlocked may be replaced. */
      giveUpCopy: copy.giveUp,

      /** Asks for what opens the copy, also after "Start with nobody". */
      unlockCopy() {
        copy.keep();
        askForSecret();
      },

      declineBackup: () => kept.change({ enabled: false, explained: true }),

      /** Also deletes the copy on the server. Until that is answered, each run begins with it. */
      disableBackup: () => whenLoaded(() => switchOff(true)),

      /** Goes with a wipe of the chats: the copy is deleted, too, and the first question comes again. */
      async wipeBackup(wipeChats: () => Promise<void>) {
        whenLoaded(() => switchOff(false));
        await wipeChats();
        // Until now the chats still named those who had been removed.
        whenLoaded(() => kept.change({ removed: undefined }));
      },

      /** True when the server's copy opens with this phrase. It replaces an earlier phrase. */
      setRecoveryPhrase: (phrase: string) =>
        run('set recovery phrase', async (keys) => ({
          wrappedKeyRecovery: await lockKey(keys, normalizePhrase(phrase)),
        })),

      /** True when the server's copy no longer opens with the password. */
      switchToPhraseOnly: () =>
        run('phrase only', async () => {
          // Another phone may have begun a new backup, which has no phrase yet.
          if (!kept.state.wrappedKeyRecovery) throw new Error('there is no recovery phrase');
          return { wrappedKey: undefined };
        }),

      async addPasswordUnlock() {
        const secret = password();
        if (!secret) return false;
        return run('password unlock', async (keys) => ({ wrappedKey: await lockKey(keys, secret) }));
      },

      restoreWithPhrase: (phrase: string) =>
        restoreWith('phrase', () => copy.unlock('wrapped_key_recovery', normalizePhrase(phrase))),
      /** With the present password, or the one that the copy was locked with before a change or a reset. */
      restoreWithPassword: (typed: string) => restoreWith('password', () => copy.unlock('wrapped_key', typed)),

      /** Leaves the pages of the restore. */
      finishRestore() {
        copy.giveUp();
        showPhase('proceed');
        // Makes this phone's own key while the password is in memory.
        if (copy.isLocked) inBackground(run('upload'));
      },
    },

    /** The password was changed in the main app. */
    onPasswordChange: () => whenLoaded(() => run('password change')),

    close() {
      stopFollowing();
      uploads.cancel();
      kept.close();
    },
  };
}
