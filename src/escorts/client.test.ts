import { startForTest, type TestServer } from '../../standin/testing.ts';

let standIn: TestServer;
let marisol: string;
let client: typeof import('./client');
let media: typeof import('./photos/media');
let overview: typeof import('./hub/overview');
let settle: typeof import('#/api/outcome').settle;

beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;
  client = require('./client');
  media = require('./photos/media');
  overview = require('./hub/overview');
  ({ settle } = require('#/api/outcome'));
});
afterAll(() => standIn.server.close());
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  marisol = (await standIn.signIn('marisol')).accessToken;
});

const answer = (path: string, status: number, body: unknown) =>
  standIn.ask('POST', '/control/rules', { path: `/escorts/v1${path}`, status, body });

test.each([
  [{ error: 'bad_district' }, 'bad_district', 'bad_district'],
  [{ error: { message: 'No.', code: 'photo_limit' }, message: 'Other.' }, 'No.', 'photo_limit'],
  [{ error: { code: 'photo_limit' }, message: 'Too many.' }, 'Too many.', 'photo_limit'],
  [{ error: { code: 'photo_limit' } }, 'Request failed (422)', 'photo_limit'],
  [{ message: 'Forbidden' }, 'Forbidden', undefined],
  [null, 'Request failed (422)', undefined],
])('a refusal of %j reads "%s"', (body, message, code) => {
  expect(client.escortsAnswerError(422, JSON.stringify(body))).toMatchObject({ status: 422, message, code });
});

test('a back end that counts its areas in numbers gets the number back', async () => {
  await answer('/areas', 200, { areas: [{ id: 7, city: 'Leeds' }] });
  const [area] = await client.getAreas(marisol);
  await client
    .startApplication(marisol, { workingName: 'Noor', areaId: area?.id })
    .send()
    .catch(() => {});
  expect((await standIn.ask('GET', '/control/requests')).body.at(-1).body).toEqual({ workingName: 'Noor', areaId: 7 });
});

test('odd entries of the vocabulary are left out', async () => {
  const languages = [{ code: 'en', name: { en: 'English' } }, { name: 'Klingon' }, null];
  await answer('/listing/vocabulary', 200, { sees: ['Men', 7], services: null, languages });
  const vocabulary = { sees: ['Men'], services: [], languages: [{ code: 'en', name: 'en' }] };
  expect(await client.getVocabulary(marisol)).toEqual(vocabulary);
});

test('a reply that the back end lists in other words, or later, counts as sent', async () => {
  const enquiries = require('./enquiries/client') as typeof import('./enquiries/client');
  const id = (await enquiries.getConversations(marisol))[0]?.id ?? '';
  const rule = { method: 'GET', path: '/escorts/v1/conversations/*', status: 200, body: { messages: [] } };
  await standIn.ask('POST', '/control/rules', rule);
  expect(await settle(enquiries.sendConversationMessage(marisol, id, 'Call 07700 900111', []))).toMatchObject({
    end: 'done',
  });
});

test('an answer without a profile is no empty listing: a save would write it over the real one', async () => {
  await answer('/provider/profile', 200, {});
  await expect(client.getListing(marisol)).rejects.toMatchObject({ status: 0 });
});

test('a save that the back end shows late is there at once, and the next one does not undo it', async () => {
  await standIn.ask('POST', '/control/loose-answers', { on: true });
  await client.getListing(marisol);
  await settle(client.saveListing(marisol, (listing) => ({ ...listing, bio: 'New words.' })));
  expect(await client.getListing(marisol)).toMatchObject({ bio: 'New words.' });
  await settle(client.saveListing(marisol, (listing) => ({ ...listing, contactTerms: 'New terms.' })));
  await standIn.ask('POST', '/control/loose-answers', { on: false });
  const { body } = (await standIn.ask('GET', '/control/requests')).body.findLast(
    ({ method }: { method: string }) => method === 'PUT',
  );
  expect(body).toMatchObject({ bio: 'New words.', contactTerms: 'New terms.' });
});

test('saves of two pages at once keep both changes, and what is loaded meanwhile shows them', async () => {
  await standIn.ask('POST', '/control/rules', { method: 'PUT', path: '/escorts/v1/provider/profile', delayMs: 100 });
  const saves = [
    client.saveListing(marisol, (listing) => ({ ...listing, bio: 'New words.' })),
    client.saveListing(marisol, () => {
      throw new Error('refused');
    }),
    client.saveListing(marisol, (listing) => ({ ...listing, contactTerms: 'New terms.' })),
  ].map((change) => change.send());
  const loaded = client.getListing(marisol);
  const outcomes = await Promise.allSettled(saves);
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  expect(await loaded).toMatchObject({ bio: 'New words.', contactTerms: 'New terms.' });
});

test('photos count until they are refused, videos never', async () => {
  await answer('/provider/media', 200, {
    media: [
      { id: 'a', state: 'pending' },
      { id: 'b', kind: 'photo', state: 'rejected' },
      { id: 'c', kind: 'video', state: 'approved' },
      null,
    ],
  });
  const { status, listing, photoCount } = await overview.loadOverview(marisol);
  expect({ status, photoCount }).toEqual({ status: 'live', photoCount: 1 });
  const missing = (count: number) =>
    overview.PUBLISH_CHECKLIST.filter(({ isMet }) => listing && !isMet(listing, count)).map(({ label }) => label);
  expect([missing(1), missing(0)]).toEqual([[], ['At least one photo']]);
});

test('a photo arrives whole, also from base64 text in lines or without its end', async () => {
  const bytes = Buffer.from([0xff, 0xd8, 0xff, 0xe0, 1, 2, 3]);
  const text = bytes.toString('base64').replaceAll('=', '');
  const photo = { base64: `${text.slice(0, 4)}\r\n${text.slice(4)}\n`, mime: 'image/jpeg' };
  const before = await client.getMedia(marisol);
  await media.uploadPhoto(marisol, photo, before).send();
  const added = (await client.getMedia(marisol)).find(({ id }) => before.every((known) => known.id !== id));
  expect(Buffer.from(await (await fetch(added?.url ?? '')).arrayBuffer())).toEqual(bytes);
});

test('a refused upload keeps its code, and one without an answer asks to check the connection', async () => {
  const photo = { base64: Buffer.from('no picture').toString('base64'), mime: 'image/jpeg' };
  await expect(media.uploadPhoto(marisol, photo, []).send()).rejects.toMatchObject({ status: 422, code: 'bad_image' });
  await standIn.ask('POST', '/control/rules', { path: '/escorts/v1/provider/media/upload', drop: true });
  await expect(media.uploadPhoto(marisol, photo, []).send()).rejects.toMatchObject({
    status: 0,
    message: 'Could not upload. Check your connection and try again.',
  });
});

test("a firewall's page in the place of the answer is no success", async () => {
  await answer('/provider/media/upload', 200, '<html>Sign in to the network</html>');
  await expect(media.uploadPhoto(marisol, { base64: 'AAAA' }, []).send()).rejects.toMatchObject({ status: 0 });
});

const sized = (bytes: number) => 'A'.repeat(Math.ceil((bytes * 4) / 3));
const TEN_MIB = 10 * 1024 * 1024;

test.each([
  [{ mime: 'image/gif' }, 20, 'You already have 20 photos. Delete one to add another.'],
  [{ mime: 'image/gif' }, 19, 'That file type is not supported. Use a JPEG, PNG, WebP or HEIC image.'],
  [{ mime: 'IMAGE/PNG' }, 0, null],
  [{ base64: sized(TEN_MIB) }, 0, null],
  [{ base64: sized(TEN_MIB + 1) }, 0, 'That photo is too large (over 10 MB). Please choose a smaller one.'],
])('photo %#: checked before it is sent', (photo, count, refusal) => {
  expect(media.precheckPhoto(photo, count)).toBe(refusal);
});

test.each([
  [{ durationMs: 15501 }, 2, 'You already have 2 videos. Delete one to add another.'],
  [{ durationMs: 15501 }, 1, 'Video must be 15 seconds or less.'],
  [{ durationMs: 15500, mime: 'video/webm' }, 1, null],
  [{ sizeBytes: 5 * TEN_MIB + 1 }, 0, 'That video is too large. Record a shorter clip or at a lower quality.'],
  [{ mime: 'image/png' }, 0, 'That file is not a video. Send an MP4 or MOV.'],
  [{}, 0, null],
])('video %#: checked before it is sent', (video, count, refusal) => {
  expect(media.precheckVideo({ uri: 'file:clip', ...video }, count)).toBe(refusal);
});

test('an order is stored whole when the answer about one photo is lost', async () => {
  const media = await client.getMedia(marisol);
  const ids = media.map(({ id }) => id).reverse();
  const path = `/escorts/v1/provider/media/${ids[0]}`;
  // Both attempts of the client.
  await standIn.ask('POST', '/control/rules', { method: 'PUT', path, drop: 'answer', times: 2 });
  expect(await settle(client.orderMedia(marisol, media, ids))).toMatchObject({ end: 'done' });
  const stored = (await client.getMedia(marisol)).sort((one, other) => one.position - other.position);
  expect(stored.map(({ id }) => id)).toEqual(ids);
});
