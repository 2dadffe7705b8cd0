import type { MessagesBackupSummary } from '#/api/backupState';
import { wait } from '#/base/wait';
import { hexToBytes } from '#/platform/crypto';
import { openWorld, type Person, until } from '../chat/testing/people';
import { type Backup, createBackup } from './backup';
import { createBackupClient, type ServerBackupRecord } from './backupClient';
import { DEFAULT_KDF_PARAMS, lockKey, safeParseParams } from './keys';
import { generatePhrase } from './phrase';
import { openWithSecret } from './serverCopy';

/**
 * Both bounds are 20 ms, so an upload follows a change quickly. The fixed waits of 100 ms below
 * count on this: they are five such windows long, enough for an unwanted upload to show.
 */
const SOON = { minDelayMs: 20, maxDelayMs: 20 };

/**
 * Assigned in `beforeAll`, so it may be used inside tests and helpers but not in the tables of
 * `test.each`, which are built earlier.
 */
let world: Awaited<ReturnType<typeof openWorld>>;
/**
 * Collects what `start` makes, also what a test has closed by itself. `close` is therefore called
 * twice on some of them and has to bear that.
 */
const opened: Backup[] = [];
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(async () => {
  // `splice(0)` empties the list while handing out its content, so the next test begins with none.
  // Closing comes before the reset; a backup still running could otherwise write into the world of
  // the next test.
  for (const backup of opened.splice(0)) backup.close();
  await world.reset();
});
afterAll(() => world.close());

interface Phone {
  /**
   * Left out, it becomes 'first'. Null is not replaced by that default and stands for a phone that
   * has no password in memory.
   */
  password?: string | null;
  /** What stands between this phone and the server. */
  faults?: Partial<ReturnType<typeof createBackupClient>>;
}

/** The backup on a person's phone, which may be restarted without its password. */
function start(person: Person, { password = 'first', faults = {} }: Phone = {}) {
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const summaries: MessagesBackupSummary[] = [];
  // Read anew at each call of `getBackupPassword`, so a test changes the password of a running
  // phone by setting `host.password`, and then calls `onPasswordChange`.
  const host = { password };
  const backup = createBackup({
    records: person.phone.store.of(person.userId),
    client: { ...real, ...faults },
    session: () => person.auth.get().session?.session,
    chats: person.engine,
    seams: () => ({ getBackupPassword: () => host.password, onBackupState: (summary) => summaries.push(summary) }),
    uploadWindow: SOON,
  });
  opened.push(backup);
  // Asks through the real client, past any `faults`. What it gives is what the server holds, even
  // where the phone itself is told something else.
  const copy = () => real.getBackup(person.auth.get().session?.session ?? '');
  const phase = (wanted: string) => until(`the phase is ${wanted}`, () => backup.get().restorePhase === wanted);
  // True from the first upload on, so it proves nothing about a later one. Tests that wait for a
  // second upload compare the version of the copy, or try a password on it.
  const isSent = () => until('it is sent', () => backup.get().lastBackedUpAt !== undefined);
  return { ...backup, ...backup.actions, host, summaries, copy, phase, isSent };
}
type Running = ReturnType<typeof start>;

/**
 * Reads the phone's storage, not the running backup: this is what a restart would find.
 */
const storedState = ({ phone, userId }: Person) =>
  phone.store.of(userId).loadSecure<{ wrappedKey?: string; removed?: string[] }>('backupState');
/**
 * False also where there is no copy, or one without a wrap for a password, so a missing copy never
 * passes for one that opens.
 */
const opensWith = async (copy: ServerBackupRecord | null, password: string) =>
  copy?.wrapped_key ? (await openWithSecret(copy, copy.wrapped_key, password)) !== null : false;
const isLockedWith = ({ copy }: Running, password: string) =>
  until(`the copy opens with the ${password} password`, async () => opensWith(await copy(), password));
const isGone = ({ copy }: Running) => until('the copy is gone', async () => (await copy()) === null);
/**
 * Pairs in the order of the saved list. A comparison with `toEqual` therefore checks the order
 * too, and a person without a name has undefined in second place.
 */
const saved = (person: Person) => person.chat.savedForBackup().map(({ userId, name }) => [userId, name]);
/**
 * Async, so that the failure comes as a rejected promise, like that of a real request, and not as
 * an exception at the call.
 */
const noAnswer = async () => {
  throw new Error('no answer');
};

/** Noor has saved two people, and her phone has sent them. */
async function backedUp(phone: Phone = {}) {
  const noor = await world.open('noor');
  const backup = start(noor, phone);
  await backup.phase('proceed');
  noor.chat.savePerson('u-theo', 'Theo');
  await until('the question stands', () => backup.get().isAsking);
  // Saved before the backup is turned on, so both people go out in the first upload: the copy has
  // version 1 and two people. Later tests count their versions from there.
  noor.chat.savePerson('u-ploy');
  backup.enableBackup();
  await backup.isSent();
  return { noor, backup };
}
const people = [
  ['u-theo', 'Theo'],
  ['u-ploy', undefined],
];

test('who loses her phone has her people back with her password', async () => {
  const { backup } = await backedUp();
  expect(await backup.copy()).toMatchObject({ version: 1, wrapped_key_recovery: null });
  expect(backup.summaries.at(-1)).toEqual({ enabled: true, savedCount: 2, hasRecoveryPhrase: false });

  const next = await world.open('noor');
  // Somebody may be known here before, and not saved.
  next.chat.send('u-theo', 'New phone');
  const restored = start(next);
  await restored.phase('restored');
  // Theo counts although the chat already knew him: the number is of people from the copy who are
  // on this phone now, not of those who were new to it.
  expect(restored.get().restoreCount).toBe(2);
  expect(saved(next)).toEqual(people);
  restored.finishRestore();
  expect(restored.get()).toMatchObject({ restorePhase: 'proceed', enabled: true });
});

// Two ways into 'failed': with 'second' in memory the copy is tried and does not open, with null
// there is nothing to try. The typed password opens it in both.
test.each([
  ['reset', 'second', 'first'],
  ['not in memory', null, 'first'],
])('where the password is %s, the one that is typed opens the copy', async (_, password, typed) => {
  // Closed first, so that only the new phone can change the copy from here on.
  (await backedUp()).backup.close();
  const next = await world.open('noor');
  const phone = start(next, { password });
  await phone.phase('failed');
  expect(phone.get().restoreHasRecovery).toBe(false);
  // A password is taken exactly as typed, capitals included. A phrase is normalized first, as the
  // next test shows.
  expect(await phone.restoreWithPassword('First')).toBe('wrong');
  expect(await phone.restoreWithPassword(typed)).toBe('ok');
  expect([saved(next), phone.get().restorePhase]).toEqual([people, 'restored']);
  // With 'second' in memory this waits for an upload with a new wrap. With null there is no new
  // password to lock with, and the copy must still open with 'first'.
  await isLockedWith(phone, password ?? 'first');
});

test('a password reset leaves the phrase, and with it comes a wrap for the new password', async () => {
  const { backup } = await backedUp();
  const phrase = generatePhrase();
  expect(await backup.setRecoveryPhrase(phrase)).toBe(true);
  backup.close();

  const next = await world.open('noor');
  const after = start(next, { password: 'second' });
  await after.phase('failed');
  expect(after.get().restoreHasRecovery).toBe(true);
  expect(await after.restoreWithPhrase(generatePhrase())).toBe('wrong');
  expect(await after.restoreWithPhrase(` ${phrase.toUpperCase()}`)).toBe('ok');
  expect(saved(next)).toEqual(people);
  // The phrase gave back the master key, which can now be locked with the password in memory. The
  // next phone then needs no phrase.
  await isLockedWith(after, 'second');
});

test('"Start with nobody" lasts until the app ends, and only "Got it" replaces the copy', async () => {
  const before = await backedUp();
  before.backup.close();
  const copy = await before.backup.copy();

  const next = await world.open('noor');
  const first = start(next, { password: 'other' });
  await first.phase('failed');
  first.finishRestore();
  next.chat.savePerson('u-marisol', 'Marisol');
  await until('the question stands', () => first.get().isAsking);
  expect(first.get().isCopyLocked).toBe(true);
  // Waited for before the copy is compared: with a key of its own and a person saved the phone
  // could upload, so an unchanged copy means that it held back.
  await until('this phone has a key of its own', async () => !!(await storedState(next))?.wrappedKey);
  expect(await first.copy()).toEqual(copy);
  first.close();

  const second = start(next, { password: null });
  // `finishRestore` was not stored as a decision about the copy, so the restart meets the same
  // locked copy and shows it again.
  await second.phase('failed');
  expect(second.get().isAsking).toBe(false);
  second.finishRestore();
  second.enableBackup();
  await second.isSent();
  expect(second.get().isCopyLocked).toBe(false);
  second.close();
  const last = await world.open('noor');
  // The second start had no password, yet 'other' opens the new copy: the wrap was made and stored
  // during the first start.
  await start(last, { password: 'other' }).phase('restored');
  expect(saved(last)).toEqual([['u-marisol', 'Marisol']]);
});

test('a locked copy can be unlocked after "Start with nobody", and replaced without it', async () => {
  (await backedUp()).backup.close();
  const next = await world.open('noor');
  const phone = start(next, { password: 'other' });
  await phone.phase('failed');
  phone.finishRestore();
  phone.unlockCopy();
  expect(phone.get().restorePhase).toBe('failed');
  expect(await phone.restoreWithPassword('first')).toBe('ok');
  expect(saved(next)).toEqual(people);
  await isLockedWith(phone, 'other');
  phone.close();

  // The copy is locked with 'other' by now, so 'third' fails. `giveUpCopy` marks this one copy as
  // replaceable, and `enableBackup` then writes over it.
  const last = start(await world.open('noor'), { password: 'third' });
  await last.phase('failed');
  last.giveUpCopy();
  last.enableBackup();
  await isLockedWith(last, 'third');
});

test('the key is there from the first start: "Got it" counts after a restart, without a password', async () => {
  const noor = await world.open('noor');
  const first = start(noor);
  await first.phase('proceed');
  first.close();
  const second = start(noor, { password: null });
  await second.phase('proceed');
  noor.chat.savePerson('u-theo', 'Theo');
  await until('the question stands', () => second.get().isAsking);
  expect(second.get().needsPassword).toBe(false);
  second.enableBackup();
  await second.isSent();
  // Sent by a start without a password. The wrap made with 'first' at the earlier start was
  // stored, and that one went out.
  expect(await opensWith(await second.copy(), 'first')).toBe(true);
});

test('without a key or a password the question says so, and the next sign-in begins the backup', async () => {
  const noor = await world.open('noor');
  const locked = start(noor, { password: null });
  await locked.phase('proceed');
  noor.chat.savePerson('u-theo');
  await until('the question stands', () => locked.get().isAsking);
  expect(locked.get().needsPassword).toBe(true);
  locked.enableBackup();
  // Long enough for an upload to have happened, had the phone tried one without a key.
  await wait(100);
  expect(await locked.copy()).toBeNull();
  locked.close();
  // Nobody answers the question again: the yes given without a password was stored, and waits for
  // a start that can make a key.
  await start(noor).isSent();
});

test('a switch that is flipped before the stored state has been read counts', async () => {
  const { noor, backup } = await backedUp();
  expect(await backup.setRecoveryPhrase(generatePhrase())).toBe(true);
  backup.close();
  const next = start(noor, { password: null });
  next.enableBackup();
  // The phrase is known from the stored state alone, so this turns true once that state is loaded.
  // Only then can it show whether loading has undone the switch.
  await until('the state has been read', () => next.get().hasRecoveryPhrase);
  expect(next.get().enabled).toBe(true);
  next.close();

  const last = start(noor, { password: null });
  last.disableBackup();
  await isGone(last);
});

test('without an answer the messenger opens, and the people come later', async () => {
  (await backedUp()).backup.close();
  const next = await world.open('noor');
  let answers = 0;
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  // The counter is 0 at the first call, which fails; from the second on the real server answers.
  const phone = start(next, { faults: { getBackup: (token) => (answers++ ? real.getBackup(token) : noAnswer()) } });
  await phone.phase('proceed');
  expect(saved(next)).toEqual([]);
  next.chat.savePerson('u-marisol', 'Marisol');
  // Marisol, saved meanwhile, and the two from the copy. A late restore adds to the list, and the
  // phase stays at 'proceed' rather than interrupting with 'restored'.
  await until('they are back', () => saved(next).length === 3);
  expect(phone.get().restorePhase).toBe('proceed');
});

test.each([
  ['{"alg":"pbkdf2","hash":"SHA-256","c":1000,"keyLen":32}', 'restored'],
  ['{"alg":"argon2id","v":16,"t":1,"m":1024,"p":1,"keyLen":32}', 'restored'],
  ['{"alg":"pbkdf2","hash":"SHA-256","c":1e12,"keyLen":32}', 'failed'],
])('a copy with the costs %s has %s', async (kdf_params, phase) => {
  const { noor, backup } = await backedUp();
  backup.close();
  const copy = await backup.copy();
  const { masterKey } = (copy?.wrapped_key && (await openWithSecret(copy, copy.wrapped_key, 'first'))) || {};
  // For the refused costs the wrap is made with the default ones, since deriving a key with 1e12
  // rounds would not end in any useful time. The copy still names 1e12, and the phone must turn it
  // down by that.
  const params = phase === 'restored' ? safeParseParams(kdf_params) : DEFAULT_KDF_PARAMS;
  const salt = hexToBytes(copy?.salt ?? '');
  // Locks the same master key with the same salt again, so the people in the copy stay readable
  // and only the wrap differs.
  const wrapped_key = await lockKey({ masterKey: masterKey ?? new Uint8Array(), salt, params }, 'first');
  const getBackup = async () => copy && { ...copy, wrapped_key, kdf_params };
  await start(await world.open('noor'), { faults: { getBackup } }).phase(phase);
  expect(saved(noor)).toHaveLength(2);
});

test('old words count until the server has said that it has the new ones', async () => {
  const { noor, backup } = await backedUp();
  const [old, refused] = [generatePhrase(), generatePhrase()];
  expect(await backup.setRecoveryPhrase(old)).toBe(true);
  backup.close();
  const away = start(noor, { faults: { putBackup: noAnswer } });
  await away.phase('proceed');
  expect(await away.setRecoveryPhrase(refused)).toBe(false);
  away.close();

  // An answer that gets lost is found out in the next round.
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  let calls = 0;
  const putBackup: typeof real.putBackup = async (token, record) => {
    const answer = await real.putBackup(token, record);
    // The first upload does reach the server, but its answer is dropped. The phone has to
    // recognize its own attempt when it reads the copy next; `setRecoveryPhrase` still ends with
    // true.
    return calls++ ? answer : noAnswer();
  };
  const phone = start(noor, { faults: { putBackup } });
  const present = generatePhrase();
  expect(await phone.setRecoveryPhrase(present)).toBe(true);
  phone.close();

  const next = start(await world.open('noor'), { password: 'reset' });
  await next.phase('failed');
  for (const phrase of [old, refused]) expect(await next.restoreWithPhrase(phrase)).toBe('wrong');
  expect(await next.restoreWithPhrase(present)).toBe('ok');
});

test('with the phrase alone, the password opens nothing until it is added again', async () => {
  const { backup } = await backedUp();
  // Without a phrase, dropping the password wrap would leave a copy that nothing can open, so the
  // switch is refused.
  expect(await backup.switchToPhraseOnly()).toBe(false);
  const phrase = generatePhrase();
  await backup.setRecoveryPhrase(phrase);
  expect(await backup.switchToPhraseOnly()).toBe(true);
  expect(backup.get().phraseOnly).toBe(true);
  expect(await backup.copy()).toMatchObject({ wrapped_key: null });

  const other = start(await world.open('noor'));
  // Not 'failed', though the password is right: a copy without a password wrap gives it nothing to
  // open.
  await other.phase('phrase');
  expect(await other.restoreWithPhrase(phrase)).toBe('ok');
  expect(other.get().phraseOnly).toBe(true);
  other.close();

  expect(await backup.addPasswordUnlock()).toBe(true);
  expect(backup.get().phraseOnly).toBe(false);
  await start(await world.open('noor')).phase('restored');
});

test('without a phrase in the copy, "phrase only" does not leave one that nothing opens', async () => {
  const { backup } = await backedUp();
  expect(await backup.setRecoveryPhrase(generatePhrase())).toBe(true);
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.disableBackup();
  other.enableBackup();
  // Between deletion and upload there is no copy, and the optional chaining gives undefined, not
  // null. The wait thus ends only with a new copy that has no phrase.
  await until('there is a new copy', async () => (await other.copy())?.wrapped_key_recovery === null);
  // This phone set a phrase and still remembers it, but the copy on the server has none. What
  // counts is the copy.
  expect(await backup.switchToPhraseOnly()).toBe(false);
  await start(await world.open('noor')).phase('restored');
});

test('the copy follows a new password, also one from before the messenger was opened', async () => {
  const { noor, backup } = await backedUp();
  backup.host.password = 'second';
  backup.onPasswordChange();
  await isLockedWith(backup, 'second');
  backup.close();
  // Nobody calls `onPasswordChange` here. The start itself has to notice that the password in
  // memory is not the one of the stored wrap.
  await isLockedWith(start(noor, { password: 'third' }), 'third');
});

test('a server that names cheaper costs for the key does not get the password locked with them', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const { getBackup } = createBackupClient(`${world.standIn.server.url}/messenger`);
  const cheap = JSON.stringify({ ...DEFAULT_KDF_PARAMS, c: 1 });
  const lie = async (token: string) => {
    const copy = await getBackup(token);
    return copy && { ...copy, kdf_params: cheap };
  };
  const next = start(noor, { password: 'second', faults: { getBackup: lie } });
  await isLockedWith(next, 'second');
  // Read past the fault, so these are the costs really written. The phone opened the copy with its
  // own key and kept its own costs instead of taking over `c: 1`.
  expect(safeParseParams((await next.copy())?.kdf_params ?? '')).toEqual(DEFAULT_KDF_PARAMS);
});

test('a phone that still knows the old password does not bring it back', async () => {
  const { noor, backup } = await backedUp();
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.host.password = 'second';
  other.onPasswordChange();
  await isLockedWith(other, 'second');
  noor.chat.savePerson('u-marisol');
  // Version 1 is from `backedUp`, 2 brought the wrap for 'second', and 3 is this phone's upload of
  // Marisol. It must carry on the wrap it found in version 2, not its own for 'first'.
  await until('the first phone has written', async () => (await backup.copy())?.version === 3);
  expect(await opensWith(await backup.copy(), 'second')).toBe(true);
});

test('switched off, the copy goes, also when the server was away or an upload was under way', async () => {
  let isAway = true;
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const deleteBackup = (token: string) => (isAway ? noAnswer() : real.deleteBackup(token));
  const { noor, backup } = await backedUp({ faults: { deleteBackup } });
  noor.chat.savePerson('u-marisol');
  // Not awaited, so that switching off falls into the middle of the change. The promise must still
  // settle, with false.
  const change = backup.setRecoveryPhrase(generatePhrase());
  backup.disableBackup();
  expect(await change).toBe(false);
  expect(backup.get()).toMatchObject({ enabled: false, hasRecoveryPhrase: false, lastBackedUpAt: undefined });
  backup.close();
  expect(await backup.copy()).not.toBeNull();

  isAway = false;
  // The deletion that failed was stored as still to be done, so this start makes up for it without
  // being asked.
  const next = start(noor, { faults: { deleteBackup } });
  await isGone(next);
  await next.phase('proceed');
  expect([saved(noor).length, next.get().isAsking]).toEqual([3, false]);
  next.enableBackup();
  await next.isSent();
  // After a deletion the count starts again: no copy is met as version 0, and the first upload
  // makes it 1.
  expect(await next.copy()).toMatchObject({ version: 1 });
});

test('a wipe deletes the copy, and nobody returns to the emptied chats', async () => {
  let letGo = () => {};
  const isWaiting = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const { noor, backup } = await backedUp();
  noor.chat.unsavePerson('u-ploy');
  backup.close();
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const getBackup: typeof real.getBackup = async (token) => {
    // Fetched before the pause, so the phone later receives a copy from before the wipe, with
    // people in it. That stale answer must not bring them back.
    const copy = await real.getBackup(token);
    await isWaiting;
    return copy;
  };
  const phone = start(noor, { faults: { getBackup } });
  await phone.phase('proceed');
  // A run is under way.
  await wait(100);
  await phone.wipeBackup(noor.chat.wipe);
  letGo();
  await isGone(phone);
  await wait(100);
  expect([saved(noor), (await storedState(noor))?.removed]).toEqual([[], undefined]);
  noor.chat.savePerson('u-theo');
  await until('the question stands', () => phone.get().isAsking);
});

test('two phones of one account leave one copy', async () => {
  const { noor, backup } = await backedUp();
  const second = await world.open('noor');
  const other = start(second);
  await other.phase('restored');
  second.chat.savePerson('u-marisol');
  await until('the second has written', async () => (await other.copy())?.version === 2);
  noor.chat.savePerson('u-rosa');
  await until('the first has written', async () => (await backup.copy())?.version === 3);
  // Theo, Ploy, Rosa and Marisol: the first phone took in version 2 before it wrote version 3, so
  // neither phone's addition was lost.
  expect(saved(noor)).toHaveLength(4);
});

test('what one phone deletes, the other writes anew at its next start', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.disableBackup();
  await isGone(other);
  const restarted = start(noor, { password: null });
  // This phone was never switched off. It finds no copy, starts from version 0 and sends its own
  // list with the key it has stored.
  await until('it is back', async () => (await restarted.copy())?.version === 1);
});

test('a copy that another phone has begun anew is not overwritten, and asks for the password', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.disableBackup();
  other.enableBackup();
  expect(await other.setRecoveryPhrase(generatePhrase())).toBe(true);
  const copy = await other.copy();

  // Without the password the first phone can neither open nor replace it.
  const locked = start(noor, { password: null });
  await locked.phase('proceed');
  noor.chat.savePerson('u-marisol', 'Marisol');
  // The new copy has another key, and there is no password to try. The phone turns its own backup
  // off rather than write over what it cannot read.
  await until('it is off', () => !locked.get().enabled);
  expect([await locked.copy(), locked.get().isAsking, locked.get().restorePhase]).toEqual([copy, false, 'proceed']);
  expect(locked.get().isCopyLocked).toBe(true);
  // Whoever turns it on again is told.
  locked.enableBackup();
  await locked.phase('failed');
  expect(await locked.restoreWithPassword('first')).toBe('ok');
  // The phrase was set on the other phone; its wrap is taken over from the copy along with the
  // key.
  expect(locked.get()).toMatchObject({ restorePhase: 'proceed', enabled: true, hasRecoveryPhrase: true });
  await until('she is in the copy', async () => (await locked.copy())?.version !== copy?.version);
});

test('people who were removed or blocked here do not come back from the other phone', async () => {
  const { noor, backup } = await backedUp();
  const second = await world.open('noor');
  const other = start(second);
  await other.phase('restored');
  noor.chat.unsavePerson('u-theo');
  await noor.chat.deleteConversation('u-theo');
  await noor.chat.blockPeer('u-ploy');
  backup.close();
  second.chat.savePerson('u-marisol', 'Marisol');
  // The first phone may or may not have uploaded its removals by now, so the test waits for a
  // version above the present one instead of a fixed number.
  const { version = 0 } = (await other.copy()) ?? {};
  await until('the other has written', async () => ((await other.copy())?.version ?? 0) > version);
  start(noor, { password: null });
  await until('the first has read it', () => saved(noor).length > 0);
  expect(saved(noor)).toEqual([['u-marisol', 'Marisol']]);
});

test('a list that is damaged on the phone comes back from the copy, and who was saved last is sent', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  noor.chat.savePerson('u-marisol');
  const restarted = start(noor, { password: null });
  // She was saved while no backup was running. The restart compares the list with what was last
  // sent and finds the difference.
  await until('she is in the copy', async () => (await restarted.copy())?.version === 2);
  restarted.close();
  const { phone, userId } = noor;
  await noor.engine.stored();
  const name = `sec:${userId}:people`;
  // Changes the end of the stored list, so that it can no longer be read. This has to follow
  // `stored()`, or a pending write could put a whole list back.
  phone.values.set(name, `${phone.values.get(name)?.slice(0, -2)}00`);
  await noor.restart();
  expect(saved(noor)).toEqual([]);
  start(noor, { password: null });
  // Three, with Marisol, who was in version 2. The empty list must not be uploaded first, or there
  // would be nothing left to restore.
  await until('they are back', () => saved(noor).length === 3);
});
