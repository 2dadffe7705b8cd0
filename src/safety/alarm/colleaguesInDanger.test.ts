/** Theo has raised his alarm last: the back end names him alone. */
const mockLive = new Set(['marisol', 'ploy', 'theo']);
jest.mock('#/api/client', () => ({
  isSessionOver: () => false,
  async apiRequest(path: string) {
    // Both kinds of request end in an id: the incoming one becomes theo, and a read by id keeps
    // its last segment.
    const id = path.replace('incoming', 'theo').split('/').at(-1) ?? '';
    return { alarm: mockLive.has(id) ? { id, state: 'active', owner_name: id } : null };
  },
}));

/**
 * Required on use, because after a reset of the modules the next call must get a new instance with
 * an empty list.
 */
const load = () => require('./colleaguesInDanger') as typeof import('./colleaguesInDanger');
const store = () => (require('#/platform/storage') as typeof import('#/platform/storage')).storage;

test('of several colleagues in danger each has her turn, after a restart, too', async () => {
  const next = async ({ lookForColleagues, colleagueInDanger } = load()) => {
    await lookForColleagues('token');
    return colleagueInDanger.get()?.id;
  };
  const see = (id: string) => load().noteSeen(id, { id, state: 'active', recipients: [] });
  // He has not been seen yet.
  for (const id of ['marisol', 'ploy']) see(id);
  expect(await next()).toBe('theo');
  const turns = [];
  // The list starts as marisol, ploy, theo. Marisol stands before theo and is named; seen again,
  // she moves to the end, and ploy follows. Then theo is first, nothing stands before him, and he
  // is named himself.
  for (let id: string | undefined = 'theo'; turns.length < 4; id = await next()) {
    turns.push(id);
    see(id ?? '');
  }
  expect(turns).toEqual(['theo', 'marisol', 'ploy', 'theo']);

  const kept = await store().get('kestrava_seen_alarms');
  jest.resetModules();
  // Has to come before next(), as the module reads the kept list once, while it loads.
  await store().set('kestrava_seen_alarms', kept ?? '');
  expect(await next()).toBe('marisol');
  mockLive.delete('marisol');
  expect(await next()).toBe('ploy');
});
