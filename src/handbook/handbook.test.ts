import { until } from '#/testing/until';
import { startForTest, type TestServer } from '../../standin/testing.ts';

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_API_URL = standIn.server.url;
});
afterAll(() => standIn.server.close());

const running: (() => void)[] = [];
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterEach(() => {
  for (const stop of running.splice(0)) stop();
});

/** A phone with nothing stored; `open` goes to the handbook, again and again on the same phone. */
function newPhone() {
  jest.resetModules();
  const app = {
    ...(require('./handbook') as typeof import('./handbook')),
    ...(require('./readingStore') as typeof import('./readingStore')),
    ...(require('#/platform/storage') as typeof import('#/platform/storage')),
  };
  const open = async (userId = 'u-noor') => {
    const { accessToken } = await standIn.signIn('noor');
    const missing = jest.fn();
    const handbook = app.createHandbook({ userId, token: accessToken, onMissing: missing, onCrisis: () => {} });
    const stop = handbook.start();
    running.push(stop);
    return { ...handbook, missing, stop, state: handbook.get };
  };
  return { ...app, open };
}

const rule = (rules: object) => standIn.ask('POST', '/control/rules', rules);
const titles = (documents: readonly { title: string }[]) => documents.map(({ title }) => title);

/** A phone on which the whole handbook has been stored. */
async function phoneWithHandbook() {
  const phone = newPhone();
  const first = await phone.open();
  await until(() => first.state().stored.length === 6);
  first.stop();
  return phone;
}

test('without a connection the stored documents take the place of the list', async () => {
  const phone = await phoneWithHandbook();
  await phone.setPosition('u-noor', 'the-escort-code', 3);
  await phone.markRead('u-noor', 'the-escort-code', 3);
  await rule({ path: '/the-code*', drop: true });

  const later = await phone.open();
  await until(() => later.state().progress.size === 6);
  expect(titles(phone.documentsOf(later.state()))).toEqual([
    'The Basics',
    'The Escort Code',
    'The Regulars Code',
    'The Creator Code',
    'The Playroom Code',
    'The Stage Code',
  ]);
  expect(later.state().last).toEqual({ docId: 'the-escort-code', index: 3 });
  expect(later.state().progress.get('the-escort-code')).toBeCloseTo(1 / 11);
  await until(() => later.state().error);

  await later.actions.open('the-escort-code', 3);
  expect(later.state().reader).toMatchObject({ startIndex: 3, doc: { title: 'The Escort Code' } });

  // The list that comes after all leaves the open view alone.
  later.actions.show('search');
  await standIn.ask('DELETE', '/control/rules');
  await later.actions.load();
  expect(later.state()).toMatchObject({ view: 'search', error: null, isLoading: false });
  expect(later.state().listed).toHaveLength(6);
});

test('a stored document opens after two seconds at most, and the late answer is stored', async () => {
  const phone = await phoneWithHandbook();
  const later = await phone.open();
  await until(() => later.state().listed);
  const changed = { id: 'the-basics', title: 'Newer', sections: [{ label: 'One' }] };
  await rule({ path: '/the-code/the-basics', delayMs: phone.FRESH_COPY_MS + 600, body: { document: changed } });

  const start = Date.now();
  await later.actions.open('the-basics', 99);
  expect(Date.now() - start).toBeLessThan(phone.FRESH_COPY_MS + 500);
  expect(later.state().reader).toMatchObject({ startIndex: 12, doc: { title: 'The Basics' } });
  await until(async () => (await phone.getCachedDoc('u-noor', 'the-basics'))?.title === 'Newer');
  expect(later.state().reader?.doc.title).toBe('The Basics');
});

test('of two openings the later one counts', async () => {
  const { open } = newPhone();
  const handbook = await open();
  await rule({ path: '/the-code/the-basics', delayMs: 300 });
  const slow = handbook.actions.open('the-basics', 0);
  await handbook.actions.open('the-stage-code', 1);
  await slow;
  expect(handbook.state()).toMatchObject({ isOpening: false, reader: { doc: { id: 'the-stage-code' } } });
});

test('a document that cannot be stored is shown, one that cannot be fetched is missed', async () => {
  const { open, storage } = newPhone();
  const handbook = await open();
  jest.spyOn(storage, 'set').mockRejectedValue(new Error('The disk is full'));
  await handbook.actions.open('the-basics', 0);
  expect(handbook.state().reader?.doc.title).toBe('The Basics');

  handbook.actions.closeReader();
  await handbook.actions.open('elsewhere', 0);
  expect(handbook.state()).toMatchObject({ reader: null, isOpening: false });
  expect(handbook.missing).toHaveBeenCalledTimes(1);
});

test('an answer that is no list does not pass for an empty handbook', async () => {
  const { open } = newPhone();
  await rule({ path: '/the-code', body: { welcome: 'to our hotel' } });
  const handbook = await open();
  await until(() => !handbook.state().isLoading);
  expect(handbook.state()).toMatchObject({ listed: null, error: 'Could not load Dar Ozor.' });
});

test('quick steps lose no read mark, and what was begun before a sign-out writes nothing after it', async () => {
  const phone = newPhone();
  const { storage, markRead, setPosition, clearForUser } = phone;
  await storage.set('tc:read:u1:d', 'damaged');
  await storage.set('tc:read:u12:d', '[7]');
  const marks = Promise.all([0, 1, 2, 1].map((index) => markRead('u1', 'd', index)));
  await setPosition('u1', 'd', 2);
  expect([...((await marks).at(-1) ?? [])]).toEqual([0, 1, 2]);
  expect(await phone.getLast('u1')).toEqual({ docId: 'd', index: 2 });

  const handbook = await phone.open('u1');
  await rule({ path: '/the-code/the-basics', delayMs: 200 });
  const opening = handbook.actions.open('the-basics', 0);
  markRead('u1', 'd', 3).catch(() => {});
  await clearForUser('u1');
  handbook.stop();
  await opening;
  await markRead('u2', 'd', 0);
  expect((await storage.names()).filter((key) => key.startsWith('tc:')).sort()).toEqual([
    'tc:read:u12:d',
    'tc:read:u2:d',
  ]);
});
