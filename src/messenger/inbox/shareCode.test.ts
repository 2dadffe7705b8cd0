import { createShareCode } from './shareCode';

function setUp(stored: Record<string, unknown>, exists = true) {
  const values = new Map(Object.entries(stored));
  const records = {
    loadPlain: async <Value>(name: string) => (values.get(name) as Value) ?? null,
    savePlain: jest.fn(async (name: string, value: unknown) => void values.set(name, value)),
  };
  const rest = { shareCodeExists: async () => ({ exists }), mintShareCode: jest.fn(async () => ({ code: 'new' })) };
  return { code: createShareCode({ records, rest, session: 's', userId: 'u1' }), records, rest, values };
}

test.each([
  ['the code of this account shows', { shareCode: 'mine', shareCodeUser: 'u1' }, 'mine'],
  ['a code of an older install counts as this account’s', { shareCode: 'old' }, 'old'],
  ['another account’s code is never shown', { shareCode: 'hers', shareCodeUser: 'u2' }, null],
])('%s', async (_, stored, expected) => {
  expect(await setUp(stored).code.find()).toBe(expected);
});

test('only an account without a code gets one unasked', async () => {
  const { code, rest, values } = setUp({}, false);
  expect(await code.find()).toBe('new');
  expect(rest.mintShareCode).toHaveBeenCalledTimes(1);
  expect(Object.fromEntries(values)).toEqual({ shareCode: 'new', shareCodeUser: 'u1' });
});

test('an answer that says nothing makes no new code', async () => {
  const { code, rest } = setUp({});
  rest.shareCodeExists = async () => ({}) as { exists: boolean };
  await expect(code.find()).rejects.toThrow();
  expect(rest.mintShareCode).not.toHaveBeenCalled();
});

test('a new code shows even when the phone cannot keep it', async () => {
  const { code, records } = setUp({});
  records.savePlain.mockRejectedValue(new Error('full'));
  expect(await code.mint()).toBe('new');
});
