import { type Ask, startForTest, type TestServer } from '../testing.ts';

let standIn: TestServer;
let marisol: Ask;
let noor: Ask;
beforeAll(async () => {
  standIn = await startForTest();
});
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  [marisol, noor] = await Promise.all([standIn.as('marisol'), standIn.as('noor')]);
});
afterAll(() => standIn.server.close());

const SHOUT = { headline: 'Room for a week?', note: 'In Cardiff.', flags: [] };

describe('a shout', () => {
  const put = (type: string, offering: boolean | null = null) =>
    marisol('POST', '/shout/mine', { ...SHOUT, type, offering });
  const newest = async () => (await marisol('GET', '/shout/mine')).body.shouts[0];
  const isOnBoard = async (id: string) =>
    (await noor('GET', '/shout/board')).body.shouts.some((shout: { id: string }) => shout.id === id);
  const review = (decision: string, reason?: string) =>
    standIn.ask('POST', '/control/shout/review', { decision, reason });

  it('that is a question goes up at once, any other after somebody has read it', async () => {
    expect((await put('ask')).body).toEqual({ state: 'live' });
    expect(await isOnBoard((await newest()).id)).toBe(true);
    await review('hold');
    await marisol('POST', `/shout/mine/${(await newest()).id}/take-down`);
    expect((await put('stay', false)).body).toEqual({ state: 'waiting' });
    const { id } = await newest();
    expect(await isOnBoard(id)).toBe(false);
    await review('approve');
    expect(await isOnBoard(id)).toBe(true);
  });

  it('that is refused says why to its writer, and is gone for others', async () => {
    await put('partner');
    await review('refuse', 'Too vague.');
    const { id, ...shout } = await newest();
    expect(shout).toMatchObject({ state: 'rejected', rejectionReason: 'Too vague.', canTakeDown: false });
    expect((await noor('GET', `/shout/post/${id}`)).status).toBe(410);
    expect((await noor('GET', `/shout/mine/${id}`)).status).toBe(404);
  });

  it('has a card as long as it is up or has ended by itself', async () => {
    const card = async () => (await noor('GET', '/shout/card/s-marisol-partner')).body;
    expect(await card()).toEqual({
      status: 'live',
      typeLabel: 'Working partner',
      headline: 'Company for a week in Lisbon',
    });
    await standIn.ask('POST', '/control/clock', { offsetMs: 86_400_000 });
    expect((await card()).status).toBe('expired');
    expect((await noor('GET', '/shout/card/s-marisol-refused')).body.status).toBe('removed');
    expect((await noor('GET', '/shout/card/unknown')).body.status).toBe('removed');
  });

  it('is answered under the messenger’s name of its poster, by others alone', async () => {
    const target = async (as: Ask) => (await as('GET', '/shout/answer-target/s-noor-stay')).body;
    expect(await target(marisol)).toMatchObject({ canAnswer: true, peer: { id: 'u-noor', handle: 'noor' } });
    expect(await target(noor)).toMatchObject({ canAnswer: false, isOwn: true });
  });
});

describe('a story', () => {
  const readerOf = async (as: Ask) => {
    const { token } = (await as('POST', '/launcher/handoff-token', { targetApp: 'ovelo' })).body;
    const { session_token } = (await standIn.ask('POST', '/ovelo/v1/auth/handoff', { handoff_token: token })).body;
    return standIn.askAs(session_token);
  };
  const TEXT = 'A new kettle. That is the whole story.';

  it('is read first, then shown under another name, and hidden when three members report it', async () => {
    const [writer, reader] = await Promise.all([readerOf(marisol), readerOf(noor)]);
    const find = async (as: Ask, path: string) =>
      (await as('GET', path)).body.items.find(({ body }: { body: string }) => body === TEXT);
    await writer('POST', '/ovelo/v1/posts', { body: TEXT });
    await writer('POST', '/ovelo/v1/posts', { body: TEXT });
    expect(await find(writer, '/ovelo/v1/posts/mine')).toMatchObject({ state: 'pending' });
    expect(await find(reader, '/ovelo/v1/feed')).toBeUndefined();

    await standIn.ask('POST', '/control/ovelo/review', { decision: 'approve' });
    const { id, username, ...shown } = await find(reader, '/ovelo/v1/feed');
    expect(username).toMatch(/^[a-z]+-[a-z]+-\d+$/);
    expect(JSON.stringify(shown)).not.toMatch(/marisol/i);

    for (const name of ['noor', 'theo', 'ploy']) {
      await (await readerOf(await standIn.as(name)))('POST', `/ovelo/v1/posts/${id}/report`, { reason: 'drugs' });
    }
    expect(await find(reader, '/ovelo/v1/feed')).toBeUndefined();
    expect(await find(writer, '/ovelo/v1/posts/mine')).toMatchObject({ state: 'auto_hidden' });
  });

  it('counts one reaction for each member', async () => {
    const reader = await readerOf(noor);
    const { id, reaction_counts: before } = (await reader('GET', '/ovelo/v1/feed')).body.items[0];
    const react = async (reaction_key: string) =>
      (await reader('PUT', `/ovelo/v1/posts/${id}/reaction`, { reaction_key })).body;
    await react('heart');
    expect(await react('same')).toEqual({ my_reaction: 'same', reaction_counts: { ...before, same: before.same + 1 } });
    expect((await reader('DELETE', `/ovelo/v1/posts/${id}/reaction`)).body.reaction_counts).toEqual(before);
  });
});
