import type { MessagesBackupSummary } from '#/api/backupState';
import { wait } from '#/base/wait';
import { openWorld, type Person, until } from '../chat/testing/people';
import { type Backup, createBackup } from './backup';
import { createBackupClient, type ServerBackupRecord } from './backupClient';
import { makeFirstKeys } from './firstKeys';
import { generatePhrase } from './phrase';
import { openCopy } from './serverCopy';

const SOON = { minDelayMs: 20, maxDelayMs: 20 };

let world: Awaited<ReturnType<typeof openWorld>>;
const opened: Backup[] = [];
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(async () => {
  for (const backup of opened.splice(0)) backup.close();
  await world.reset();
});
afterAll(() => world.close());

interface Phone {
  password?: string | null;
  /** From before it was changed. */
  earlier?: string[];
  /** What stands between this phone and the server. */
  faults?: Partial<ReturnType<typeof createBackupClient>>;
  passwordChangedAt?: number;
  now?: () => number;
}

/** The backup on a person's phone, which may be restarted without its password. */
function start(person: Person, phone: Phone = {}) {
  const { password = 'first', faults = {} } = phone;
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const summaries: MessagesBackupSummary[] = [];
  const host = { password, earlier: phone.earlier ?? [], passwordChangedAt: phone.passwordChangedAt ?? 0 };
  const backup = createBackup({
    records: person.phone.store.of(person.userId),
    client: { ...real, ...faults },
    session: () => person.auth.get().session?.session,
    chats: person.engine,
    seams: () => ({
      getBackupPassword: () => host.password,
      getEarlierPasswords: () => host.earlier,
      passwordChangedAt: host.passwordChangedAt,
      onBackupState: (summary) => summaries.push(summary),
    }),
    uploadWindow: SOON,
    restorePause: SOON,
    readingPauseMs: 1,
    now: phone.now,
  });
  opened.push(backup);
  const copy = () => real.getBackup(person.auth.get().session?.session ?? '');
  const phase = (wanted: string) => until(`the phase is ${wanted}`, () => backup.get().restorePhase === wanted);
  const isSent = () => until('it is sent', () => backup.get().lastBackedUpAt !== undefined);
  return { ...backup, ...backup.actions, host, summaries, copy, phase, isSent };
}

const storedState = ({ phone, userId }: Person) =>
  phone.store.of(userId).loadSecure<{ wrappedKey?: string; wrappedKeyRecovery?: string | null }>('backupState');
/** Resolves when the server's copy is locked with this password. */
const isLockedWith = ({ copy }: ReturnType<typeof start>, password: string) =>
  until(`the copy follows the ${password} password`, async () => {
    const record = await copy();
    return typeof (record?.wrapped_key && (await openCopy(record, record.wrapped_key, [password]))) === 'object';
  });
const saved = (person: Person) => person.chat.savedForBackup().map(({ userId, name }) => [userId, name]);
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
  expect(restored.get().restoreCount).toBe(2);
  expect(saved(next)).toEqual(people);
  restored.finishRestore();
  expect(restored.get()).toMatchObject({ restorePhase: 'proceed', enabled: true });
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
  await after.isSent();
  after.close();

  await start(await world.open('noor'), { password: 'second' }).phase('restored');
});

test('a password from before a reset, or a change that was cut off, opens the copy as well', async () => {
  (await backedUp()).backup.close();
  const next = await world.open('noor');
  const phone = start(next, { password: 'second' });
  await phone.phase('failed');
  expect(await phone.restoreWithPassword('First')).toBe('wrong');
  expect(await phone.restoreWithPassword('first')).toBe('ok');
  expect(saved(next)).toEqual(people);
  await isLockedWith(phone, 'second');
  phone.close();
  await start(await world.open('noor'), { password: 'second' }).phase('restored');
});

test('"Got it" is kept when it is tapped after a restart, without a password', async () => {
  const noor = await world.open('noor');
  const first = start(noor);
  await first.phase('proceed');
  await until('the keys are there', async () => Boolean((await storedState(noor))?.wrappedKey));
  first.close();
  const second = start(noor, { password: null });
  await second.phase('proceed');
  noor.chat.savePerson('u-theo', 'Theo');
  await until('the question stands', () => second.get().isAsking);
  second.enableBackup();
  await second.isSent();
  second.close();
  await start(await world.open('noor')).phase('restored');
});

test('a switch that is flipped before the stored state has been read keeps the keys', async () => {
  const { noor, backup } = await backedUp();
  expect(await backup.setRecoveryPhrase(generatePhrase())).toBe(true);
  await until('the phrase is stored', async () => Boolean((await storedState(noor))?.wrappedKeyRecovery));
  backup.close();
  const next = start(noor, { password: null });
  next.enableBackup();
  await next.phase('proceed');
  await until('the state has been read', () => next.get().enabled);
  expect(next.get().hasRecoveryPhrase).toBe(true);
  next.close();

  const last = start(noor, { password: null });
  last.disableBackup();
  await until('the copy is gone', async () => (await last.copy()) === null);
});

test('an account gets its key before it has chats, and with it a backup after a restart', async () => {
  const noor = await world.open('noor');
  await makeFirstKeys(noor.phone.store.of(noor.userId), { getBackupPassword: () => 'first' });
  const backup = start(noor, { password: null });
  await backup.phase('proceed');
  noor.chat.savePerson('u-theo', 'Theo');
  await until('the question stands', () => backup.get().isAsking);
  backup.enableBackup();
  await backup.isSent();
  backup.close();
  await start(await world.open('noor')).phase('restored');
});

test('nobody is asked while nothing could lock the backup', async () => {
  const noor = await world.open('noor');
  const backup = start(noor, { password: null });
  await backup.phase('proceed');
  noor.chat.savePerson('u-theo');
  expect(backup.get().isAsking).toBe(false);
});

test('a copy that does not open is written over only after "Start with nobody"', async () => {
  const before = await backedUp();
  before.backup.close();
  const copy = await before.backup.copy();

  const next = await world.open('noor');
  const phone = start(next, { password: 'other' });
  await phone.phase('failed');
  expect(phone.get().restoreHasRecovery).toBe(false);
  next.chat.savePerson('u-marisol', 'Marisol');
  phone.enableBackup();
  await wait(300);
  expect(await phone.copy()).toEqual(copy);

  phone.finishRestore();
  phone.enableBackup();
  await phone.isSent();
  expect((await phone.copy())?.version).toBeGreaterThan(1);
  phone.close();
  const last = await world.open('noor');
  await start(last, { password: 'other' }).phase('restored');
  expect(saved(last)).toEqual([['u-marisol', 'Marisol']]);
});

test('without an answer the messenger opens, and the people come later', async () => {
  (await backedUp()).backup.close();
  const next = await world.open('noor');
  const faults: Phone['faults'] = { getBackup: noAnswer };
  const phone = start(next, { faults });
  await phone.phase('proceed');
  // No page may say that there is no copy.
  expect([saved(next), phone.get().isUnknown]).toEqual([[], true]);
  phone.close();

  let answers = 0;
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const late = start(next, { faults: { getBackup: (token) => (answers++ ? real.getBackup(token) : noAnswer()) } });
  next.chat.savePerson('u-marisol', 'Marisol');
  await until('they are back', () => saved(next).length === 3 && !late.get().isUnknown);
  expect(late.get().restorePhase).toBe('proceed');
});

test.each<[string, Partial<ServerBackupRecord>]>([
  ['is damaged', { ciphertext: 'ff'.repeat(4136) }],
  ['was cut off', { ciphertext: 'ff'.repeat(2000) }],
  ['names costs that no phone can bear', { kdf_params: '{"alg":"pbkdf2","hash":"SHA-256","c":1e12,"keyLen":32}' }],
  ['names costs that protect nothing', { kdf_params: '{"alg":"pbkdf2","hash":"SHA-256","c":1,"keyLen":32}' }],
])('a copy that %s is asked for again, and has failed only an hour later', async (_, damage) => {
  const { backup } = await backedUp();
  const copy = await backup.copy();
  backup.close();
  let isDamaged = true;
  const getBackup = async () => copy && { ...copy, ...(isDamaged && damage) };
  const next = await world.open('noor');
  const phone = start(next, { faults: { getBackup } });
  await phone.phase('proceed');
  phone.close();
  const later = start(next, { faults: { getBackup }, now: () => Date.now() + 3_600_000 });
  await later.phase('failed');
  expect(later.get()).toMatchObject({ restoreHasRecovery: false, isCopyDamaged: true });

  // "Start with nobody" counts for what was seen.
  later.finishRestore();
  isDamaged = false;
  next.chat.savePerson('u-marisol', 'Marisol');
  later.enableBackup();
  await until('all are there', () => saved(next).length === 3);
});

test('old words open the copy until the server has the new ones', async () => {
  const { noor, backup } = await backedUp();
  const [old, lost] = [generatePhrase(), generatePhrase()];
  expect(await backup.setRecoveryPhrase(old)).toBe(true);
  backup.close();
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  let losesAnswers = false;
  let isAway = false;
  const phone = start(noor, {
    faults: {
      getBackup: (token) => (isAway ? noAnswer() : real.getBackup(token)),
      async putBackup(token, record) {
        const answer = await real.putBackup(token, record);
        isAway = losesAnswers;
        return isAway ? noAnswer() : answer;
      },
    },
  });
  await phone.phase('proceed');
  // The server takes them, but its answer gets lost.
  losesAnswers = true;
  expect(await phone.setRecoveryPhrase(lost)).toBe(false);
  isAway = losesAnswers = false;
  const version = (await phone.copy())?.version ?? 0;
  await until('the old wrap is back', async () => ((await phone.copy())?.version ?? 0) > version);
  phone.close();

  const next = start(await world.open('noor'), { password: 'reset' });
  await next.phase('failed');
  expect(await next.restoreWithPhrase(lost)).toBe('wrong');
  expect(await next.restoreWithPhrase(old)).toBe('ok');
});

test('with the phrase alone, the password opens nothing until it is added again', async () => {
  const { noor, backup } = await backedUp();
  expect(await backup.switchToPhraseOnly()).toBe(false);
  const phrase = generatePhrase();
  await backup.setRecoveryPhrase(phrase);
  expect(await backup.switchToPhraseOnly()).toBe(true);
  expect(backup.get().phraseOnly).toBe(true);
  expect(await backup.copy()).toMatchObject({ wrapped_key: null });

  const other = start(await world.open('noor'), { password: null });
  await other.phase('phrase');
  other.close();

  expect(await backup.addPasswordUnlock()).toBe(true);
  backup.close();
  expect(saved(noor)).toEqual(people);
  await start(await world.open('noor')).phase('restored');
});

test('without a phrase in the copy, "phrase only" does not leave one that nothing opens', async () => {
  const { backup } = await backedUp();
  expect(await backup.setRecoveryPhrase(generatePhrase())).toBe(true);
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.disableBackup();
  other.enableBackup();
  await until('there is a new copy', async () => (await other.copy())?.wrapped_key_recovery === null);
  expect(await backup.switchToPhraseOnly()).toBe(false);
  await start(await world.open('noor')).phase('restored');
});

test('a new password gets its own wrap, also one that came before the messenger was opened', async () => {
  const { noor, backup } = await backedUp();
  backup.host.password = 'second';
  backup.host.passwordChangedAt = Date.now();
  backup.onPasswordChange();
  await isLockedWith(backup, 'second');
  backup.close();
  const again = start(noor, { password: 'third' });
  await isLockedWith(again, 'third');
  again.close();
  await start(await world.open('noor'), { password: 'third' }).phase('restored');
});

test('switched off, the copy goes, also when the server was away or an upload was under way', async () => {
  let isAway = true;
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const deleteBackup = (token: string) => (isAway ? noAnswer() : real.deleteBackup(token));
  const { noor, backup } = await backedUp({ faults: { deleteBackup } });
  noor.chat.savePerson('u-marisol');
  const change = backup.setRecoveryPhrase(generatePhrase());
  backup.disableBackup();
  expect(await change).toBe(false);
  expect(backup.get()).toMatchObject({ enabled: false, hasRecoveryPhrase: false, lastBackedUpAt: undefined });
  backup.close();
  expect(await backup.copy()).not.toBeNull();

  isAway = false;
  const next = start(noor, { faults: { deleteBackup } });
  await until('the copy is gone', async () => (await next.copy()) === null);
  next.enableBackup();
  await next.isSent();
  expect(await next.copy()).toMatchObject({ version: 1 });
});

test('switched off where its people have not come yet, the copy goes once they are there', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const next = await world.open('noor');
  const locked = start(next, { password: null });
  await until('it says so', () => locked.get().needsPassword);
  locked.disableBackup();
  await wait(200);
  expect(await locked.copy()).not.toBeNull();
  expect(locked.summaries.at(-1)).toEqual({ enabled: false, savedCount: 0, hasRecoveryPhrase: false });
  locked.close();
  const signedIn = start(next);
  await until('the copy is gone', async () => (await signedIn.copy()) === null);
  expect(saved(next)).toEqual(people);
  expect(signedIn.get().enabled).toBe(false);

  // So it is on a phone whose own list was damaged.
  const again = start(noor);
  again.enableBackup();
  await until('there is a copy', async () => (await again.copy()) !== null);
  again.close();
  const { phone, userId } = noor;
  phone.values.set(`sec:${userId}:people`, 'damaged');
  await noor.restart();
  const damaged = start(noor, { password: null });
  damaged.disableBackup();
  await until('the copy is gone again', async () => (await damaged.copy()) === null);
  expect(saved(noor)).toHaveLength(2);
});

test('whom another phone has saved since is here before the copy goes', async () => {
  const { noor, backup } = await backedUp();
  const second = await world.open('noor');
  const other = start(second);
  await other.phase('restored');
  second.chat.savePerson('u-marisol', 'Marisol');
  await until('she is in the copy', async () => ((await other.copy())?.version ?? 0) > 1);
  other.close();
  backup.disableBackup();
  await until('the copy is gone', async () => (await backup.copy()) === null);
  expect(saved(noor)).toHaveLength(3);
});

test('two phones of one account leave one copy', async () => {
  const { noor, backup } = await backedUp();
  const second = await world.open('noor');
  const other = start(second);
  await other.phase('restored');
  await other.isSent();
  second.chat.savePerson('u-marisol');
  await until('the second has written', async () => ((await other.copy())?.version ?? 0) >= 2);
  noor.chat.unsavePerson('u-ploy');
  await until('the first has written', async () => ((await backup.copy())?.version ?? 0) >= 3);
});

test('a password changed before the copy was opened takes nobody away', async () => {
  (await backedUp()).backup.close();
  const next = await world.open('noor');
  const phone = start(next, { password: 'second', earlier: ['first'] });
  await phone.phase('restored');
  expect(saved(next)).toEqual(people);
  await isLockedWith(phone, 'second');
  phone.close();
  await start(await world.open('noor'), { password: 'second' }).phase('restored');
});

test('a new password is followed at once, and uploaded after a restart without it', async () => {
  const { noor, backup } = await backedUp();
  const before = (await storedState(noor))?.wrappedKey;
  backup.close();
  const offline = start(noor, { faults: { getBackup: noAnswer, putBackup: noAnswer } });
  offline.host.password = 'second';
  offline.onPasswordChange();
  await until('the wrap is stored', async () => (await storedState(noor))?.wrappedKey !== before);
  expect(offline.summaries.at(-1)).toMatchObject({ isOutstanding: true });
  offline.close();
  const restarted = start(noor, { password: null });
  await isLockedWith(restarted, 'second');
  await until('nothing is left to do', () => !restarted.summaries.at(-1)?.isOutstanding);
  restarted.close();
  await start(await world.open('noor'), { password: 'second' }).phase('restored');
});

test('a phone that still knows the old password does not bring it back', async () => {
  const { noor, backup } = await backedUp();
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.host.password = 'second';
  other.onPasswordChange();
  await isLockedWith(backup, 'second');
  noor.chat.savePerson('u-marisol');
  await until('the first phone has written', async () => (await backup.copy())?.version === 3);
  await start(await world.open('noor'), { password: 'second' }).phase('restored');
});

test('what one phone deletes, the other writes anew', async () => {
  const { noor, backup } = await backedUp();
  const other = start(await world.open('noor'));
  await other.phase('restored');
  other.finishRestore();
  other.disableBackup();
  await until('the copy is gone', async () => (await other.copy()) === null);
  noor.chat.savePerson('u-marisol');
  await until('it is back', async () => (await backup.copy())?.version === 1);
  backup.close();

  other.disableBackup();
  await until('the copy is gone again', async () => (await other.copy()) === null);
  const restarted = start(noor, { password: null });
  await until('the next start sees it', async () => (await restarted.copy())?.version === 1);
});

test('words that one phone has written down open what the other phone writes', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const second = await world.open('noor');
  const other = start(second);
  await other.phase('restored');
  other.disableBackup();
  other.enableBackup();
  const phrase = generatePhrase();
  expect(await other.setRecoveryPhrase(phrase)).toBe(true);
  const copy = await other.copy();

  // Without the password the first phone can neither open nor replace it.
  const locked = start(noor, { password: null });
  await until('it says so', () => locked.get().needsPassword);
  noor.chat.savePerson('u-marisol', 'Marisol');
  await wait(300);
  expect(await locked.copy()).toEqual(copy);
  expect(locked.get().lastBackedUpAt).toBeUndefined();
  locked.close();

  const signedIn = start(noor);
  await until('it has written', async () => (await signedIn.copy())?.version !== copy?.version);
  expect(signedIn.get()).toMatchObject({ needsPassword: false, hasRecoveryPhrase: true });
  signedIn.close();
  const third = await world.open('noor');
  const last = start(third, { password: 'reset' });
  await last.phase('failed');
  expect(await last.restoreWithPhrase(phrase)).toBe('ok');
  expect(saved(third)).toHaveLength(3);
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
  const { version = 0 } = (await other.copy()) ?? {};
  await until('the other has written', async () => ((await other.copy())?.version ?? 0) > version);
  start(noor, { password: null });
  await until('the first has read it', () => saved(noor).length > 0);
  expect(saved(noor)).toEqual([['u-marisol', 'Marisol']]);
});

test('a list that is damaged on the phone comes back from the copy, without the password', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const { phone, userId } = noor;
  await noor.engine.stored();
  const name = `sec:${userId}:people`;
  phone.values.set(name, `${phone.values.get(name)?.slice(0, -2)}00`);
  await noor.restart();
  expect(saved(noor)).toEqual([]);
  start(noor, { password: null });
  await until('they are back', () => saved(noor).length === 2);
});

test('an upload that is answered with nothing goes on', async () => {
  const { noor, backup } = await backedUp();
  backup.close();
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  let answers = 0;
  const phone = start(noor, {
    faults: {
      async putBackup(token, record) {
        const answer = await real.putBackup(token, record);
        if (answers++ === 0) throw new Error('backup put -> no version');
        return answer;
      },
    },
  });
  noor.chat.savePerson('u-marisol');
  await until('it has arrived', async () => (await phone.copy())?.version === 2);
  noor.chat.savePerson('u-rosa');
  await until('so has the next', async () => (await phone.copy())?.version === 3);
});
