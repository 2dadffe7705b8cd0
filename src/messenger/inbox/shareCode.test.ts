import { ApiError } from '#/api/http';
import { createShareCode } from './shareCode';

const LOST = new ApiError(0, 'no answer');
const UNKNOWN = new ApiError(404, '/messages/sharecode/redeem -> 404', undefined, undefined, true);

function setUp(stored: Record<string, unknown>, exists = true) {
  const values = new Map(Object.entries(stored));
  const records = {
    loadPlain: async <Value>(name: string) => (values.get(name) as Value) ?? null,
    savePlain: jest.fn(async (name: string, value: unknown) => void values.set(name, value)),
  };
  const make = jest.fn(async () => ({ code: 'new' }));
  const redeem = jest.fn(async () => ({ userId: 'u1' }));
  const rest = {
    shareCodeExists: async () => ({ exists }),
    mintShareCode: () => ({ send: make }),
    redeemShareCode: redeem,
  };
  return { code: createShareCode({ records, rest, session: 's', userId: 'u1' }), records, rest, make, redeem, values };
}

test.each([
  ['the code of this account shows', { shareCode: 'mine', shareCodeUser: 'u1' }, 'mine'],
  ['a code of an older install counts as this account’s', { shareCode: 'old' }, 'old'],
  ['another account’s code is never shown', { shareCode: 'hers', shareCodeUser: 'u2' }, null],
])('%s', async (_, stored, expected) => {
  expect(await setUp(stored).code.find()).toBe(expected);
});

test('only an account without a code gets one unasked', async () => {
  const { code, make, values } = setUp({}, false);
  expect(await code.find()).toBe('new');
  expect(make).toHaveBeenCalledTimes(1);
  expect(Object.fromEntries(values)).toEqual({ shareCode: 'new', shareCodeUser: 'u1', shareCodeInDoubt: false });
});

test('an answer that says nothing makes no new code', async () => {
  const { code, make, rest } = setUp({});
  rest.shareCodeExists = async () => ({}) as { exists: boolean };
  await expect(code.find()).rejects.toThrow();
  expect(make).not.toHaveBeenCalled();
});

test('a new code shows even when the phone cannot keep it', async () => {
  const { code, records } = setUp({});
  records.savePlain.mockRejectedValue(new Error('full'));
  expect(await code.mint()).toBe('new');
});

const MINE = { shareCode: 'mine', shareCodeUser: 'u1' };

test('after a lost answer the code on the phone shows only if it still works', async () => {
  const { code, make, redeem } = setUp(MINE);
  make.mockRejectedValue(LOST);
  expect(await code.mint()).toBe('mine');
  redeem.mockRejectedValueOnce(UNKNOWN);
  expect(await code.mint()).toBeNull();
});

test('a code that may have ended is looked up again on another day', async () => {
  const { code, make, redeem } = setUp(MINE);
  make.mockRejectedValue(LOST);
  redeem.mockRejectedValue(LOST);
  await expect(code.mint()).rejects.toBe(LOST);
  await expect(code.find()).rejects.toBe(LOST);
  redeem.mockRejectedValue(UNKNOWN);
  expect(await code.find()).toBeNull();
  expect(make).toHaveBeenCalledTimes(1);
});
