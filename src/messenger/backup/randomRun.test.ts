import { wait } from '#/base/wait';
import { openWorld, type Person, until } from '../chat/testing/people';
import { type Backup, createBackup } from './backup';
import { type BackupClient, createBackupClient } from './backupClient';
import { generatePhrase } from './phrase';

// One account on up to three phones, while everything happens to them that can. `RUNS` and `SEED` choose other runs.
const runs = Number(process.env.RUNS ?? 2);
const firstSeed = Number(process.env.SEED ?? 1);

const STEPS = 25;
const SOON = { minDelayMs: 10, maxDelayMs: 20 };

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => world.reset());
afterAll(() => world.close());

function createRandom(state: number) {
  const next = () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
  const pick = <Value>(values: readonly Value[]): Value => values[Math.floor(next() * values.length)] as Value;
  return { next, pick };
}
type Random = ReturnType<typeof createRandom>;

/** Calls that do not arrive, and answers that get lost. */
function createFaultyClient({ next }: Random, line: { isFaulty: boolean }, onDeleted: () => void): BackupClient {
  const real = createBackupClient(`${world.standIn.server.url}/messenger`);
  const mayFail = () => {
    if (line.isFaulty && next() < 0.3) throw new Error('no answer');
  };
  const passing = async <Answer>(call: () => Promise<Answer>) => {
    mayFail();
    const answer = await call();
    mayFail();
    return answer;
  };
  return {
    getBackup: (session) => passing(() => real.getBackup(session)),
    putBackup: (session, record) => passing(() => real.putBackup(session, record)),
    deleteBackup: (session) => passing(() => real.deleteBackup(session).then(onDeleted)),
  };
}

interface Phone {
  person: Person;
  backup: Backup;
  /** As far as its main app knows it. */
  password: string | null;
}

test.each(Array.from({ length: runs }, (_, run) => firstSeed + run))(
  'nobody is lost in run %i',
  async (seed) => {
    const random = createRandom(seed);
    const { next, pick } = random;
    const line = { isFaulty: false };
    /** The account's, the present one first. */
    const passwords = ['password 0'];
    /** Those that she has written down, the last one first. */
    const phrases: string[] = [];
    const saved = new Set<string>();
    const removed = new Set<string>();
    const phones: Phone[] = [];
    const peopleOn = ({ person }: Phone) => person.chat.savedForBackup().map(({ userId }) => userId);
    /** The copy was deleted, or a phone was wiped: with it goes whoever is on no phone. */
    function noteLost() {
      const present = phones.flatMap(peopleOn);
      for (const id of saved) if (!present.includes(id)) removed.add(id);
    }
    const client = createFaultyClient(random, line, noteLost);

    function start(phone: Phone) {
      const { phone: memory, userId, auth, engine } = phone.person;
      phone.backup = createBackup({
        records: memory.store.of(userId),
        client,
        session: () => auth.get().session?.session,
        chats: engine,
        seams: () => ({ getBackupPassword: () => phone.password }),
        uploadWindow: SOON,
      });
    }
    function restart(phone: Phone, hasPassword: boolean) {
      phone.backup.close();
      phone.password = hasPassword ? (passwords[0] ?? null) : null;
      start(phone);
    }
    async function newPhone() {
      const phone = { person: await world.open('noor', { openNonce: 0 }), password: passwords[0] } as Phone;
      start(phone);
      return phone;
    }
    /** What the user does with the pages of the restore. She remembers her passwords, and finds her phrases. */
    async function passPages({ backup }: Phone) {
      const { restoreWithPassword, restoreWithPhrase, finishRestore } = backup.actions;
      const isLocked = () => ['failed', 'phrase'].includes(backup.get().restorePhase);
      for (const password of passwords) if (isLocked()) await restoreWithPassword(password);
      for (const phrase of phrases) if (isLocked()) await restoreWithPhrase(phrase);
      if (backup.get().restorePhase === 'restored') finishRestore();
    }
    /** Resolves when the phone says that everybody on it is backed up, somebody new among them. */
    async function backUp(phone: Phone) {
      line.isFaulty = false;
      restart(phone, true);
      const since = Date.now();
      saved.add(`u-last-${since}`);
      phone.person.chat.savePerson(`u-last-${since}`);
      phone.backup.actions.enableBackup();
      await until('it is backed up', async () => {
        await passPages(phone);
        return (phone.backup.get().lastBackedUpAt ?? 0) > since;
      });
    }

    phones.push(await newPhone());
    const happenings: ((phone: Phone) => unknown)[] = [
      ...Array(4).fill(({ person, backup }: Phone) => {
        const id = `u-${saved.size}`;
        saved.add(id);
        person.chat.savePerson(id, `Person ${saved.size}`);
        backup.actions.enableBackup();
      }),
      (phone) => {
        const id = pick(peopleOn(phone));
        if (!id) return;
        removed.add(id);
        phone.person.chat.unsavePerson(id);
      },
      (phone) => restart(phone, true),
      (phone) => restart(phone, false),
      (phone) => {
        phone.password = `password ${passwords.length}`;
        passwords.unshift(phone.password);
        phone.backup.onPasswordChange();
      },
      async () => phones.length < 3 && phones.push(await newPhone()),
      async ({ backup }) => {
        backup.actions.disableBackup();
        await wait(50 * next());
        backup.actions.enableBackup();
      },
      ({ backup }) => {
        phrases.unshift(generatePhrase());
        return backup.actions.setRecoveryPhrase(phrases[0] ?? '');
      },
      ({ backup }) => backup.actions.switchToPhraseOnly(),
      ({ backup }) => backup.actions.addPasswordUnlock(),
      async ({ backup, person }) => {
        await backup.actions.wipeBackup(person.chat.wipe);
        noteLost();
      },
      // The list on the phone is damaged.
      async (phone) => {
        await backUp(phone);
        const { person } = phone;
        await person.engine.stored();
        phone.backup.close();
        person.phone.values.set(`sec:${person.userId}:people`, 'damaged');
        await person.restart();
        restart(phone, next() < 0.5);
      },
      // The phone is stolen.
      async (phone) => {
        if (phones.length === 1) return;
        await backUp(phone);
        phone.backup.close();
        phones.splice(phones.indexOf(phone), 1);
      },
    ];
    for (let step = 0; step < STEPS; step++) {
      const phone = pick(phones);
      line.isFaulty = next() < 0.5;
      if (!line.isFaulty) await passPages(phone);
      if (phone.backup.get().restorePhase === 'proceed') await pick(happenings)(phone);
      await wait(100 * next());
    }

    for (const phone of [...phones, ...phones]) await backUp(phone);
    const last = await newPhone();
    await until('the restore has ended', async () => {
      await passPages(last);
      return last.backup.get().restorePhase === 'proceed';
    });
    for (const { backup } of [...phones, last]) backup.close();
    expect([...saved].filter((id) => !removed.has(id) && !peopleOn(last).includes(id))).toEqual([]);
  },
  60_000,
);
