/*
 * Tests alarms, check-ins and circles over HTTP against a running server. One server serves the
 * whole run; before each test it is reset to the demo data and Marisol, Noor and Theo are signed
 * in afresh. Time passes by moving the server's clock, so half an hour costs no waiting. Most
 * expectations rest on the demo circles: Marisol has Noor, Theo and Ploy, and Noor has Marisol and
 * an open invitation to Imani.
 */
import { type Ask, startForTest, type TestServer } from '../testing.ts';

const MINUTE = 60_000;

let standIn: TestServer;
let marisol: Ask;
let noor: Ask;
let theo: Ask;
beforeAll(async () => {
  standIn = await startForTest();
});
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  // Signing in has to wait for the reset, so that the three sessions belong to the freshly filled
  // world.
  [marisol, noor, theo] = await Promise.all([standIn.as('marisol'), standIn.as('noor'), standIn.as('theo')]);
});
afterAll(() => standIn.server.close());

/**
 * The offset is counted from the real time and not from the last call: `at(29)` followed by
 * `at(30.1)` moves on by 1.1 minutes, not by 30.1.
 */
const at = (minutes: number) => standIn.ask('POST', '/control/clock', { offsetMs: minutes * MINUTE });
const raise = async (as: Ask) => (await as('POST', '/alarms', { session_id: null })).body.alarm;
const stateOf = async (id: string) => (await marisol('GET', `/alarms/${id}`)).body.alarm.state;
/**
 * The answer is returned unchecked, so that a test can also look at the status of a refused
 * response.
 */
const respond = (as: Ask, id: string, response: string) => as('POST', `/alarms/${id}/respond`, { response });

describe('an alarm', () => {
  it('ends when two different members say that she is safe, and not before', async () => {
    const { id } = await raise(marisol);
    await respond(noor, id, 'safe');
    await respond(noor, id, 'safe');
    expect(await stateOf(id)).toBe('active');
    // A member's newest response replaces the former one. Noor's earlier `safe` no longer counts,
    // so Theo's is the only one until she repeats hers.
    await respond(noor, id, 'going');
    await respond(theo, id, 'safe');
    expect(await stateOf(id)).toBe('active');
    await respond(noor, id, 'safe');
    expect(await stateOf(id)).toBe('stood_down');
    expect((await marisol('GET', '/alarms/current')).body.alarm).toBeNull();
  });

  it('is nobody else’s business', async () => {
    const { id } = await raise(marisol);
    const imani = await standIn.as('imani');
    expect((await imani('GET', `/alarms/${id}`)).status).toBe(404);
    expect((await respond(imani, id, 'safe')).status).toBe(404);
    // The owner cannot vote on her own alarm, and a recipient cannot stand it down; both get the
    // same 404 as a stranger.
    expect((await respond(marisol, id, 'safe')).status).toBe(404);
    expect((await noor('POST', `/alarms/${id}/stand-down`)).status).toBe(404);
    expect(await stateOf(id)).toBe('active');
  });

  it('stays the same one when it is raised twice', async () => {
    expect((await raise(marisol)).id).toBe((await raise(marisol)).id);
  });

  it('is given up after half an hour without an answer, but a late answer counts', async () => {
    const { id } = await raise(marisol);
    await at(31);
    expect(await stateOf(id)).toBe('timed_out');
    // A timed-out alarm is still the owner's current one, which is what lets the late answer below
    // bring it back to `active`.
    expect((await marisol('GET', '/alarms/current')).body.alarm.id).toBe(id);
    await respond(noor, id, 'going');
    expect(await stateOf(id)).toBe('active');
  });

  it('shows the owner how far it has come, also with a member whose phone comes on later', async () => {
    const { id, reachable_at_raise } = await raise(marisol);
    // Noor and Theo have a second phone in the demo data and Ploy has none, hence two of three.
    expect(reachable_at_raise).toBe(2);
    const line = async () =>
      (await marisol('GET', `/alarms/${id}`)).body.alarm.recipients.find(
        (one: { member_name: string }) => one.member_name === 'Ploy',
      );
    expect(await line()).toMatchObject({ reachable: false });

    const ploy = await standIn.as('ploy');
    await ploy('POST', '/notifications/devices', { token: 'ploy-phone', platform: 'android', appVersion: '5.9' });
    const phone = await standIn.listen('ploy-phone');
    // The alarm was raised before this phone was registered, so this shows that the push is made
    // up for later.
    expect(await phone.next()).toEqual({ type: 'alarm', alarm_id: id, owner_name: 'Marisol' });
    phone.stop();
    expect(await line()).toMatchObject({ reachable: true, delivered_at: expect.any(String) });
    // Delivery to the phone does not count as seeing the alarm; that takes the separate call
    // below.
    expect((await line()).seen_at).toBeUndefined();
    await ploy('POST', `/alarms/${id}/seen`);
    expect((await line()).seen_at).toEqual(expect.any(String));
  });
});

describe('a check-in', () => {
  // `marisol` is read when this runs and not when the suite is declared, at which point no one has
  // signed in yet.
  const start = (minutes: number) =>
    marisol('POST', '/checkin/sessions', { client_label: 'M.', address: '4 Quay Street', minutes });
  const current = async () => (await marisol('GET', '/checkin/sessions/current')).body.session;

  it('raises the alarm with its address when it runs out by the server’s clock', async () => {
    await start(30);
    // A second check-in is refused while the first one runs, and the first keeps its end at 30
    // minutes.
    expect((await start(30)).status).toBe(409);
    await at(29);
    expect((await noor('GET', '/alarms/incoming')).body.alarm).toBeNull();
    await at(30.1);
    expect((await current()).state).toBe('expired');
    expect((await noor('GET', '/alarms/incoming')).body.alarm).toMatchObject({
      owner_name: 'Marisol',
      address: '4 Quay Street',
    });
  });

  it.each([
    ['says that she is safe', 'safe', undefined],
    ['adds time', 'extend', { minutes: 15 }],
  ])('calls its alarm off when she %s in the minutes after', async (_, action, body) => {
    const { id } = (await start(30)).body;
    // One minute past the end the alarm is already up, so both actions have to call it off and not
    // merely prevent it.
    await at(31);
    expect((await marisol('POST', `/checkin/sessions/${id}/${action}`, body)).status).toBeLessThan(300);
    expect((await noor('GET', '/alarms/incoming')).body.alarm).toBeNull();
    await at(37);
    // At minute 37 the extended check-in still runs, as 15 minutes were added to an end at 30.
    // After `safe` there is no current session, hence the optional chaining.
    expect((await current())?.state).toBe(action === 'extend' ? 'running' : undefined);
  });

  it('leaves an alarm up that was raised by hand', async () => {
    const { id } = (await start(30)).body;
    await raise(marisol);
    await at(31);
    await marisol('POST', `/checkin/sessions/${id}/safe`);
    // Saying it again succeeds as well, so a client may repeat the call when it has lost the
    // answer.
    expect((await marisol('POST', `/checkin/sessions/${id}/safe`)).status).toBe(204);
    expect((await noor('GET', '/alarms/incoming')).body.alarm).not.toBeNull();
  });

  it('nudges once before each end', async () => {
    await marisol('POST', '/notifications/devices', { token: 'own-phone', platform: 'android', appVersion: '5.9' });
    const phone = await standIn.listen('own-phone');
    const { id, due_at } = (await start(30)).body;
    await at(26);
    // Both moments lie before the end at 30. Were a second nudge sent here, the last
    // `phone.next()` would return it with the old `due_at` and fail.
    await at(27);
    expect(await phone.next()).toEqual({ type: 'nudge', session_id: id, due_at });
    const later = (await marisol('POST', `/checkin/sessions/${id}/extend`, { minutes: 15 })).body.due_at;
    expect(Date.parse(later) - Date.parse(due_at)).toBe(15 * MINUTE);
    // The new end is at 45, so this is again four minutes ahead, as 26 was for 30.
    await at(41);
    expect(await phone.next()).toEqual({ type: 'nudge', session_id: id, due_at: later });
    phone.stop();
  });
});

describe('a circle', () => {
  it('holds three, waiting ones included, and never the owner or somebody twice', async () => {
    const imani = await standIn.as('imani');
    const invite = async (username: string) =>
      (await imani('POST', '/circle/invite', { username })).body?.error.code ?? 'ok';
    const answers = [];
    for (const username of ['imani', 'nobody', 'wren', ' @Noor', 'noor', 'theo', 'ploy', 'rafa'])
      answers.push(await invite(username));
    expect(answers).toEqual(['self', 'not_found', 'not_found', 'ok', 'exists', 'ok', 'ok', 'full']);
  });

  it('alarms only those who said yes, and nobody who has left', async () => {
    const imani = await standIn.as('imani');
    const [{ id }] = (await imani('GET', '/circle/invitations')).body.invitations;
    const recipients = async () => {
      const alarm = await raise(noor);
      // Each alarm is ended at once. Otherwise the next raise would return the same alarm with its
      // old recipients.
      await noor('POST', `/alarms/${alarm.id}/stand-down`);
      return alarm.recipients.map((one: { member_name: string }) => one.member_name);
    };

    expect((await theo('POST', `/circle/${id}/accept`)).status).toBe(404);
    expect(await recipients()).toEqual(['Marisol']);
    // The first dismissal only hides the open question, so accepting still works. The second,
    // further down, comes after the acceptance and therefore means leaving.
    await imani('POST', `/circle/${id}/dismiss`);
    expect((await imani('GET', '/circle/asked-you')).body.asked).toEqual([]);
    await imani('POST', `/circle/${id}/accept`);
    await imani('POST', `/circle/${id}/accept`);
    expect(await recipients()).toEqual(['Marisol', 'Imani']);
    await imani('POST', `/circle/${id}/dismiss`);
    expect(await recipients()).toEqual(['Marisol']);
    expect((await imani('POST', `/circle/${id}/accept`)).status).toBe(410);
  });
});
