import { type Ask, startForTest, type TestServer } from '../testing.ts';

let standIn: TestServer;
let control: (path: string, body: object) => ReturnType<Ask>;
beforeAll(async () => {
  standIn = await startForTest();
  control = (path, body) => standIn.ask('POST', `/control/${path}`, body);
});
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterAll(() => standIn.server.close());

/** A member's session at the listings service, and the token of it. */
async function enter(username: string) {
  const as = await standIn.as(username);
  const { token } = (await as('POST', '/launcher/handoff-token', { targetApp: 'escorts' })).body;
  const { sessionToken } = (await standIn.ask('POST', '/escorts/v1/auth/handoff', { token })).body;
  const ask = standIn.askAs(sessionToken);
  const addPhoto = async () => {
    const response = await fetch(`${standIn.server.url}/escorts/v1/provider/media/upload`, {
      method: 'POST',
      headers: { authorization: `Bearer ${sessionToken}`, 'content-type': 'image/jpeg' },
      body: Buffer.from([0xff, 0xd8, 0xff, Math.random() * 256]),
    });
    return ((await response.json()) as { id: string }).id;
  };
  return { addPhoto, ask: ((method, path, body) => ask(method, `/escorts/v1${path}`, body)) as Ask };
}

const PROFILE = {
  workingName: 'Noor <b>',
  bio: '',
  contactTerms: 'Write first.',
  category: 'women',
  postcodeDistrict: 'E8',
  messagingEnabled: true,
  revealedContact: null,
  attributeKinds: ['sees', 'service', 'language', 'do', 'dont'],
  attributes: [
    { kind: 'sees', value: 'Men' },
    { kind: 'service', value: 'Massage' },
  ],
  rates: [{ label: '1 hour', incallAmount: 200, outcallAmount: null, currency: 'GBP', position: 0 }],
};

const directory = async (path = '/') => {
  const response = await fetch(`${standIn.server.url}/directory${path}`);
  return { status: response.status, text: await response.text() };
};

test('a listing comes from the application through review into the directory', async () => {
  const { ask, addPhoto } = await enter('noor');
  expect((await ask('GET', '/me')).body.providerStatus).toBe('none');
  const { id } = (await ask('POST', '/provider/application', { workingName: 'Noor', category: 'women' })).body.profile;
  expect((await ask('POST', '/provider/application', { workingName: 'Noor', category: 'women' })).status).toBe(409);
  expect((await ask('POST', '/provider/profile/submit')).body.error.code).toBe('incomplete');

  const refused = await ask('PUT', '/provider/profile', { ...PROFILE, postcodeDistrict: 'ZZ9', workingName: 'Other' });
  expect(refused.body.error.code).toBe('bad_district');
  expect((await ask('GET', '/provider/profile')).body.profile.working_name).toBe('Noor');

  await ask('PUT', '/provider/profile', PROFILE);
  const photos = [await addPhoto(), await addPhoto()];
  await control('escorts/review-media', { decision: 'approve' });
  const unseen = await control('escorts/review-media', { decision: 'refuse', reason: 'Shows a face.' });
  expect(unseen.status).toBe(204);
  const hidden = await addPhoto();
  expect((await ask('POST', '/provider/profile/submit')).body.profile.status).toBe('pending_approval');
  expect((await directory(`/p/${id}`)).status).toBe(404);

  await control('escorts/review', { decision: 'approve' });
  await ask('PUT', `/provider/media/${photos[0]}`, { position: 5 });
  const { text } = await directory(`/p/${id}`);
  expect(text).toContain('Noor &#60;b&#62;');
  expect([...text.matchAll(/data-id="([^"]+)"/g)].map(([, photo]) => photo)).toEqual([photos[1], photos[0]]);
  const { media } = (await ask('GET', '/provider/media')).body;
  expect(media.find((item: { id: string }) => item.id === hidden).reject_reason).toBe('Shows a face.');

  await ask('POST', '/provider/pause', { paused: true });
  expect((await directory(`/p/${id}`)).status).toBe(404);
  expect((await directory()).text).not.toContain('Noor');
});

test('only verified professionals can apply', async () => {
  const { ask } = await enter('rafa');
  expect((await ask('POST', '/provider/application', { workingName: 'Rafa', category: 'men' })).status).toBe(403);
});

test('the badge lasts four hours, with one reminder before its end', async () => {
  const { ask } = await enter('marisol');
  const reminders = () => {
    const { feed } = standIn.server.world.notices.of('u-marisol');
    return feed.filter(({ eventType }) => eventType === 'escorts.live_expiring').length;
  };
  const minutes = (count: number) => control('clock', { offsetMs: count * 60_000 });
  await ask('POST', '/provider/live');
  await minutes(20);
  expect((await directory()).text.match(/Available now/g)).toHaveLength(2);
  expect(reminders()).toBe(0);
  await minutes(226);
  await minutes(230);
  expect(reminders()).toBe(1);
  await minutes(241);
  const { ask: later } = await enter('marisol');
  expect((await later('GET', '/provider/live')).body).toEqual({ live: false, expiresAt: null });
});

test('an enquiry is answered once, and a blocked member writes no more', async () => {
  const { ask } = await enter('marisol');
  const write = () => control('escorts/write', { username: 'marisol', name: 'Sam', text: 'Hello' });
  const { id } = (await write()).body;
  const newest = async () => (await ask('GET', '/conversations')).body.conversations[0];
  expect(await newest()).toMatchObject({ id, unread: 1, last: { snippet: 'Hello' } });

  const replies = [1, 2].map(() => ask('POST', `/conversations/${id}/messages`, { body: 'Hi Sam' }));
  const [first, again] = await Promise.all(replies);
  expect(first?.body).toEqual(again?.body);
  expect((await ask('GET', `/conversations/${id}/messages`)).body.messages).toHaveLength(2);

  await ask('POST', `/conversations/${id}/block`);
  expect((await write()).status).toBe(403);
  expect((await newest()).id).not.toBe(id);
  expect((await ask('GET', '/conversations/blocked')).body.blocked[0].counterparty.name).toBe('Sam');

  const { ask: other } = await enter('noor');
  expect((await other('GET', `/conversations/${id}/messages`)).status).toBe(404);
});
