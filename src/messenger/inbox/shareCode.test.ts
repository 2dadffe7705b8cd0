/*
 * Checks how `createShareCode` finds, makes and keeps a contact code, with a map as the phone's
 * storage and mocks as the back end. Each test gets its own set from `setUp`, then looks at the
 * code returned and at the calls made.
 */
import { ApiError } from '#/api/http';
import { createShareCode } from './shareCode';

const LOST = new ApiError(0, 'no answer');
const REFUSED = new ApiError(429, '/messages/sharecode -> 429', undefined, undefined, true);

function setUp(stored: Record<string, unknown>, exists = true) {
  const values = new Map(Object.entries(stored));
  const records = {
    loadPlain: async <Value>(name: string) => (values.get(name) as Value) ?? null,
    savePlain: jest.fn(async (name: string, value: unknown) => void values.set(name, value)),
  };
  // Counts calls that were sent: `mintShareCode` merely prepares one.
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
  ['a code without an owner shows if it leads to this account', { shareCode: 'old' }, 'old'],
  ['another account’s code is never shown', { shareCode: 'hers', shareCodeUser: 'u2' }, null],
])('%s', async (_, stored, expected) => {
  const { code, redeem } = setUp(stored);
  expect([await code.find(), await code.find()]).toEqual([expected, expected]);
  // An ownerless code is redeemed on the first `find`, which stores the owner; the second needs no
  // call.
  expect(redeem).toHaveBeenCalledTimes('shareCodeUser' in stored ? 0 : 1);
});

test('only an account without a code gets one unasked', async () => {
  const { code, make, values } = setUp({}, false);
  expect(await code.find()).toBe('new');
  expect(make).toHaveBeenCalledTimes(1);
  expect(Object.fromEntries(values)).toEqual({ shareCode: 'new', shareCodeUser: 'u1' });
});

test('an answer that says nothing makes no new code', async () => {
  const { code, make, rest } = setUp({});
  // Replacing the method works after `setUp` because it is looked up on `rest` at each call.
  rest.shareCodeExists = async () => ({}) as { exists: boolean };
  await expect(code.find()).rejects.toThrow();
  expect(make).not.toHaveBeenCalled();
});

test('a new code shows even when the phone cannot keep it', async () => {
  const { code, records } = setUp({});
  records.savePlain.mockRejectedValue(new Error('full'));
  expect(await code.mint()).toBe('new');
});

test.each([
  ['refused', REFUSED, 'mine'],
  ['unanswered', LOST, null],
])('when another code is %s, the present one shows only if it still works', async (_, error, expected) => {
  const { code, make, redeem } = setUp({ shareCode: 'mine', shareCodeUser: 'u1' });
  make.mockRejectedValue(error);
  // A refusal puts "mine" back and resolves. Without an answer `mint` rejects and the stored code
  // stays cleared, so `find` gives null.
  await code.mint().catch(() => {});
  expect(await code.find()).toBe(expected);
  expect([make.mock.calls.length, redeem.mock.calls.length]).toEqual([1, 0]);
});
