import { DEMO_PASSWORD } from '../seed.ts';
import { startForTest, type TestServer } from '../testing.ts';

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
});
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterAll(() => standIn.server.close());

const phone = (deviceId: string) => ({
  deviceId,
  label: 'Phone',
  platform: 'android',
  appVersion: '5.9',
  firstSignIn: true,
});

it.each([
  ['noor@example.com', 'wrong-password', 401, 'INVALID_CREDENTIALS'],
  ['nobody@example.com', DEMO_PASSWORD, 401, 'INVALID_CREDENTIALS'],
  ['wren@example.com', DEMO_PASSWORD, 403, 'APPLICATION_PENDING'],
])('does not sign in %s with %s', async (email, password, status, code) => {
  const reply = await standIn.ask('POST', '/auth/login', { email, password });
  expect([reply.status, reply.body.error.code]).toEqual([status, code]);
});

it.each([
  ['POST', '/users/me/email/request-change', { newEmail: 'Noor@example.com ' }, 'EMAIL_UNCHANGED'],
  ['POST', '/users/me/email/request-change', { newEmail: 'theo@example.com' }, 'EMAIL_IN_USE'],
  ['POST', '/users/me/date-of-birth', { dateOfBirth: '1990-01-01' }, 'DOB_ALREADY_SET'],
  ['PATCH', '/users/me/password', { currentPassword: 'guess', newPassword: 'longer-than-8' }, 'PASSWORD_WRONG'],
  ['PATCH', '/users/me/name', { workingName: '' }, 'VALIDATION_ERROR'],
  ['PUT', '/notifications/preferences', { quiet_start: '22:30' }, 'VALIDATION_ERROR'],
  ['POST', '/launcher/handoff-token', { targetApp: 'elsewhere' }, 'VALIDATION_ERROR'],
])('%s %s refuses %j', async (method, path, body, code) => {
  const noor = await standIn.as('noor');
  expect((await noor(method, path, body)).body.error.code).toBe(code);
});

it.each([
  ['(07700) 900-123', '+447700900123'],
  ['+351 912 345 678', '+351912345678'],
  [null, null],
])('keeps the phone number %s as %s', async (typed, phone) => {
  const noor = await standIn.as('noor');
  await noor('PATCH', '/users/me/phone', { phone: typed });
  expect((await noor('GET', '/users/me')).body.phone).toBe(phone);
});

it('asks for a date of birth once, and closes the account of somebody too young', async () => {
  const signIn = () => standIn.ask('POST', '/auth/login', { email: 'rafa@example.com', password: DEMO_PASSWORD });
  const first = await signIn();
  expect(first.body.dobRequired).toBe(true);
  const rafa = standIn.askAs(first.body.accessToken);

  expect((await rafa('POST', '/users/me/date-of-birth', { dateOfBirth: '2001-02-29' })).body.error.code).toBe(
    'DOB_INVALID',
  );
  const young = `${new Date().getUTCFullYear() - 17}-01-01`;
  expect((await rafa('POST', '/users/me/date-of-birth', { dateOfBirth: young })).body.error.code).toBe('UNDER_18');
  expect((await rafa('GET', '/users/me')).status).toBe(401);
  expect((await signIn()).status).toBe(403);
});

it('signs a revoked phone out at once and sends it no more pushes', async () => {
  const lost = await standIn.signIn('noor');
  const own = await standIn.signIn('noor');
  const onLost = standIn.askAs(lost.accessToken);
  const onOwn = standIn.askAs(own.accessToken);
  await onLost('POST', '/devices', phone('lost/1'));
  await onLost('POST', '/notifications/devices', { token: 'push-lost', platform: 'android', appVersion: '5.9' });
  await onOwn('POST', '/devices', phone('own'));

  await onOwn('POST', '/devices/lost%2F1/revoke');
  const { body } = await onOwn('GET', '/devices');
  expect(body.devices.map(({ id }: { id: string }) => id)).toEqual(['phone-of-u-noor', 'own']);
  expect((await onLost('GET', '/users/me')).body.error.code).toBe('SESSION_INVALID');
  expect(
    (await standIn.ask('POST', '/auth/refresh', { refreshToken: lost.refreshToken, deviceId: 'lost/1' })).status,
  ).toBe(401);
  await standIn.ask('POST', '/control/push', { username: 'noor', data: { type: 'alarm' } });
  const listening = await standIn.listen('push-lost');
  const silence = new Promise((resolve) => setTimeout(resolve, 100, 'silence'));
  expect(await Promise.race([listening.next(), silence])).toBe('silence');
  listening.stop();
});

it('keeps a message off the phone of somebody who muted it, and in the feed', async () => {
  const { notices, push } = standIn.server.world;
  const noor = await standIn.as('noor');
  await noor('PUT', '/users/me/muted-threads', { threadIds: ['t1'] });
  push('u-noor', { event_type: 'messages.new_message', thread_id: 't1' });
  push('u-noor', { type: 'alarm', alarm_id: 'a1' });
  expect(notices.of('u-noor').feed.slice(0, 2)).toMatchObject([
    { eventType: 'alarm', filteredReason: undefined },
    { eventType: 'messages.new_message', filteredReason: 'pref_off' },
  ]);
});

it('changes an email address only by the latest link, once, and while the address is still free', async () => {
  const noor = await standIn.as('noor');
  const imani = await standIn.as('imani');
  const wish = async (person: typeof noor, newEmail: string) => {
    await person('POST', '/users/me/email/request-change', { newEmail });
    const { body } = await standIn.ask('GET', '/control/email-links');
    return body.find(({ to }: { to: string }) => to === newEmail).url;
  };
  const emailOf = async (person: typeof noor) => (await person('GET', '/users/me')).body.email;

  const first = await wish(noor, 'typo@example.org');
  const second = await wish(noor, 'new@example.org');
  const rival = await wish(imani, 'new@example.org');
  expect((await fetch(first)).status).toBe(410);
  expect(await emailOf(noor)).toBe('noor@example.com');
  expect((await fetch(second)).status).toBe(200);
  expect(await emailOf(noor)).toBe('new@example.org');
  expect([(await fetch(second)).status, (await fetch(rival)).status]).toEqual([410, 410]);
  expect(await emailOf(imani)).toBe('imani@example.com');
});

it('shows a photo to others once a reviewer has approved it', async () => {
  const noor = await standIn.as('noor');
  const theo = await standIn.as('theo');
  const { token } = (await theo('POST', '/launcher/handoff-token', { targetApp: 'messenger' })).body;
  const { session } = (await standIn.ask('POST', '/messenger/messages/auth/handoff', { token })).body;
  const seenByTheo = async () =>
    (await standIn.askAs(session)('GET', '/messenger/messages/user/u-noor')).body.photo ?? null;

  const photo = { imageBase64: Buffer.from('picture').toString('base64'), mime: 'image/png' };
  const { avatarUrl, avatarPhotoStatus } = (await noor('POST', '/users/me/avatar/photo', photo)).body;
  expect([avatarPhotoStatus, await (await fetch(avatarUrl)).text()]).toEqual(['pending', 'picture']);
  expect(await seenByTheo()).toBeNull();

  await standIn.ask('POST', '/control/photo', { username: 'noor', status: 'approved' });
  expect(await seenByTheo()).toBe(avatarUrl);
  expect((await noor('GET', '/notifications/feed')).body.items[0].eventType).toBe('account.photo_approved');

  await noor('DELETE', '/users/me/avatar/photo');
  expect([await seenByTheo(), (await fetch(avatarUrl)).status]).toEqual([null, 404]);
});

it('greets in the shop who came in with a token, and takes the token off the address', async () => {
  const noor = await standIn.as('noor');
  const { token } = (await noor('POST', '/launcher/handoff-token', { targetApp: 'shop' })).body;
  await noor('PATCH', '/users/me/name', { workingName: '<b>Noor' });
  const entrance = await fetch(`${standIn.server.url}/shop/handoff?t=${token}&binset=24&inapp=1`, {
    redirect: 'manual',
  });
  const cookie = entrance.headers.get('set-cookie')?.split(';')[0] ?? '';
  expect(entrance.headers.get('location')).toBe('/shop?binset=24&inapp=1');
  const shop = async (headers = {}) => (await fetch(`${standIn.server.url}/shop`, { headers })).text();
  expect(await shop({ cookie })).toContain('Signed in as &#60;b&#62;Noor');
  expect(await shop()).toContain('You are not signed in');
});
