import type { MessagesBackupSummary } from '#/api/backupState';
import { inBackground } from '#/base/inBackground';
import { log } from '#/base/log';
import type { AccountRecords } from '../core/recordStore';
import type { TileSeams } from '../seams/tileSeams';
import { createAccountCopy, type Secret } from './accountCopy';
import type { BackupClient } from './backupClient';
import { createBackupState } from './backupState';
import { createKeyring, type Keys, type Wraps } from './keyring';
import { createPeople, type PeopleInChats } from './people';
import { normalizePhrase } from './phrase';
import { createRestoring } from './restoring';
import { createUploading } from './uploading';
import { DEFAULT_UPLOAD_WINDOW, UploadScheduler } from './uploadScheduler';

const RESTORE_PAUSE = { minDelayMs: 5000, maxDelayMs: 15_000 };
const QUICK_RETRIES = 5;
const READING_PAUSE_MS = 500;
/** How often the server's copy is looked at while the messenger is in use: another phone may have deleted it. */
const LOOK_PAUSE_MS = 10 * 60_000;

type PasswordSeams = Pick<TileSeams, 'getBackupPassword' | 'getEarlierPasswords'>;

interface BackupOptions {
  /** A handle of the backup's own: `close()` closes it. */
  records: AccountRecords;
  client: BackupClient;
  /** The messenger's session token. */
  session(): string | undefined;
  chats: PeopleInChats;
  seams(): PasswordSeams & Pick<TileSeams, 'passwordChangedAt' | 'onBackupState' | 'visible'>;
  now?(): number;
  uploadWindow?: typeof DEFAULT_UPLOAD_WINDOW;
  restorePause?: typeof RESTORE_PAUSE;
  readingPauseMs?: number;
}

/** The account's password, then the ones that it replaced since the sign-in. None after a restart. */
export function passwordsOf({ getBackupPassword, getEarlierPasswords }: PasswordSeams): string[] {
  const present = getBackupPassword?.();
  return present ? [present, ...(getEarlierPasswords?.() ?? [])] : [];
}

export type Backup = ReturnType<typeof createBackup>;

/** Backs up the saved people of one account. Create it after the chat engine has loaded them. */
export function createBackup(options: BackupOptions) {
  const { records, client, chats, seams, now = Date.now, readingPauseMs = READING_PAUSE_MS } = options;
  const kept = createBackupState(records, seams().getBackupPassword !== undefined, report);
  const { view, inTurn } = kept;
  const people = createPeople(chats, kept);
  const savedPeople = people.saved;
  const passwords = () => passwordsOf(seams());
  function token() {
    const session = options.session();
    if (!session || !seams().getBackupPassword) throw new Error('not signed in');
    return session;
  }

  const keyring = createKeyring(kept, passwords);
  const parts = { kept, keyring, client, token, savedPeople, now };
  const accountCopy = createAccountCopy({ ...parts, passwords, restorePeople: people.restore, readingPauseMs });
  const { isDue, deleteCopy, upload } = createUploading({ ...parts, accountCopy });
  const restoring = createRestoring({
    kept,
    keyring,
    accountCopy,
    savedPeople,
    deleteCopy,
    isVisible: () => seams().visible !== false,
  });

  /** When the server's copy was last read without a fault; 0 until then. */
  let lastLook = 0;
  let failures = 0;
  const isWaiting = () => ['phrase', 'failed'].includes(view.get().restorePhase);
  const uploads = new UploadScheduler(() => {
    // While a page says that the copy does not open, another phone may still lock it with the present password.
    if (lastLook === 0 || !kept.state.hasMetCopy || isWaiting()) inBackground(inTurn(meetCopy));
    else if (isDue()) inTurn(() => upload()).then(look, retryLater);
  }, options.uploadWindow ?? DEFAULT_UPLOAD_WINDOW);
  const restores = new UploadScheduler(() => inBackground(inTurn(meetCopy)), options.restorePause ?? RESTORE_PAUSE);

  let lastSummary = '';
  function report() {
    if (!kept.isLoaded) return;
    // What only a sign-in can finish is no reason to start without one.
    const isOutstanding = !accountCopy.unopened && (kept.state.mustDeleteCopy || (isDue() && keyring.isLocked()));
    const summary: MessagesBackupSummary = {
      enabled: kept.state.enabled,
      savedCount: savedPeople().length,
      hasRecoveryPhrase: kept.state.wrappedKeyRecovery !== null,
      ...(isOutstanding && { isOutstanding }),
    };
    const text = JSON.stringify(summary);
    if (text === lastSummary) return;
    lastSummary = text;
    seams().onBackupState?.(summary);
  }

  /** Opens the first question and schedules an upload, where either is due. */
  function look() {
    if (!kept.isLoaded || kept.isClosed || !seams().getBackupPassword) return;
    people.noteRemoved();
    const { enabled, explained, mustDeleteCopy } = kept.state;
    const { restorePhase, isAsking } = view.get();
    const { unopened } = accountCopy;
    const isOpen = restorePhase === 'proceed';
    const canLock = keyring.isLocked() || passwords().length > 0;
    const needsPassword = (enabled || !explained) && (unopened ? isOpen && unopened.wrapped_key !== null : !canLock);
    if (needsPassword !== view.get().needsPassword) view.patch({ needsPassword });
    if (savedPeople().length > 0 && !explained && !isAsking && isOpen && !unopened && canLock)
      view.patch({ isAsking: true });
    if (isWaiting() || (!unopened && (mustDeleteCopy || (isDue() && canLock)))) uploads.schedule();
    report();
  }

  function retryLater(error: unknown) {
    if (kept.isClosed) return;
    log.warn('backup', 'upload failed', error);
    look();
  }

  /** True when the server has accepted the change. After a failure the old wraps remain in use. */
  const uploadChange = (what: string, change: (keys: Keys) => Promise<Wraps>) =>
    inTurn(() => upload(change))
      .catch((error) => {
        log.warn('backup', `${what} failed`, error);
        return false;
      })
      .finally(look);

  /** Restores the people on a phone that is new to the copy; elsewhere sees to it that the copy is there and whole. */
  async function meetCopy() {
    if (!options.session() || !seams().getBackupPassword) return restoring.letIn();
    try {
      await keyring.followPassword();
      if (!kept.state.hasMetCopy) await restoring.restore();
      else await keepCopy();
      lastLook = now();
      if (view.get().isUnknown) view.patch({ isUnknown: false });
      await followPassword();
    } catch (error) {
      if (kept.isClosed) return;
      log.warn('backup', 'the copy could not be read', error);
      restoring.letIn();
      if (lastLook === 0 && !kept.state.hasMetCopy) view.patch({ isUnknown: true });
      failures += 1;
      if (kept.state.hasMetCopy || failures > QUICK_RETRIES) uploads.schedule();
      else restores.schedule();
    }
    look();
  }

  async function keepCopy() {
    restoring.letIn();
    if (kept.state.mustDeleteCopy) await deleteCopy();
    const { enabled, explained } = kept.state;
    if (!enabled && explained) return;
    // What has changed since is uploaded later, after a random delay.
    const meeting = await accountCopy.meet();
    if (meeting === 'none') await upload();
    else if (meeting !== 'opened') restoring.showUnopened(meeting);
  }

  async function followPassword() {
    await keyring.followPassword();
    const { passwordChangedAt = 0 } = seams();
    if (passwordChangedAt > (kept.state.lastPwChangeHandled ?? 0))
      kept.changeAtOnce({ lastPwChangeHandled: passwordChangedAt });
    if (kept.state.hasNewWrap && kept.state.enabled) await upload();
  }

  async function load() {
    // While the key of the encrypted records cannot be read, the messenger opens, and loading is tried again.
    if (!(await kept.load(restoring.letIn))) return;
    inBackground(keyring.followPassword());
    look();
    const isMet = inTurn(meetCopy);
    kept.runWaiting();
    await isMet;
  }

  const restoreWith = (kind: Secret, typed: string): Promise<'ok' | 'wrong' | 'error'> =>
    inTurn(async () => {
      if (!options.session()) return 'error' as const;
      const answer = await restoring.restoreWith(kind, typed);
      // The copy gets a wrap for the present password.
      if (answer === 'ok') inTurn(followPassword).then(look, retryLater);
      return answer;
    }).catch((error) => {
      log.warn('backup', `${kind} restore failed`, error);
      return 'error' as const;
    });

  const stopFollowing = people.follow(look);
  inBackground(load());

  return {
    get: view.get,
    subscribe: view.subscribe,

    actions: {
      enableBackup() {
        kept.whenLoaded(() => {
          view.patch({ isAsking: false });
          kept.changeAtOnce({ enabled: true, explained: true });
          inTurn(() => upload()).then(look, retryLater);
        });
      },

      declineBackup() {
        view.patch({ isAsking: false });
        kept.changeAtOnce({ enabled: false, explained: true });
      },

      /**
       * Also deletes the copy on the server, once everybody in it is on this phone; in a wipe at once. A deletion that
       * fails is repeated later.
       */
      disableBackup({ isWipe = false } = {}) {
        kept.whenLoaded(() => {
          uploads.cancel();
          view.patch({ isAsking: false });
          kept.switchOff(isWipe);
          if (!isWipe) return inBackground(inTurn(meetCopy));
          inTurn(() => deleteCopy(false)).then(look, retryLater);
          inTurn(keyring.ready).catch(retryLater);
        });
      },

      /** True when the server's copy opens with this phrase. It replaces an earlier phrase. */
      setRecoveryPhrase: (phrase: string) =>
        uploadChange('set recovery phrase', async (keys) => ({
          wrappedKeyRecovery: await keyring.lock(keys, normalizePhrase(phrase)),
        })),

      /** True when the server's copy no longer opens with the password. */
      async switchToPhraseOnly() {
        if (!kept.state.wrappedKeyRecovery) return false;
        return uploadChange('phrase only', async () => {
          // Another phone may have begun a new backup, which has no phrase yet.
          if (!kept.state.wrappedKeyRecovery) throw new Error('there is no recovery phrase any more');
          return { phraseOnly: true, wrappedKey: undefined };
        });
      },

      async addPasswordUnlock() {
        const [secret] = passwords();
        if (!secret) return false;
        return uploadChange('password unlock', async (keys) => ({
          phraseOnly: false,
          wrappedKey: await keyring.lock(keys, secret),
        }));
      },

      restoreWithPhrase: (phrase: string) => restoreWith('phrase', phrase),
      /** With the password from before a reset, or before a change that the backup has not followed. */
      restoreWithPassword: (password: string) => restoreWith('password', password),

      /** Leaves the pages of the restore. Leaving without a restore lets the next backup replace the copy that was seen. */
      finishRestore() {
        restoring.finish();
        look();
      },

      /** Looks at the server's copy again, where that was a while ago. */
      checkCopy() {
        if (kept.isLoaded && now() - lastLook >= LOOK_PAUSE_MS) inBackground(inTurn(meetCopy));
      },
    },

    /** The password was changed in the main app. */
    onPasswordChange() {
      if (!kept.isLoaded) return;
      // Does not wait for its turn: a task may be waiting for the server.
      inBackground(keyring.followPassword());
      inTurn(meetCopy).catch(retryLater);
    },

    close() {
      stopFollowing();
      uploads.cancel();
      restores.cancel();
      kept.close();
    },
  };
}
