import { createRest } from './rest';

const rest = createRest('https://messages.test');
const fetched = jest.spyOn(globalThis, 'fetch');
const answer = (status: number, body = '{}') => fetched.mockResolvedValueOnce(new Response(body, { status }));
const lastCall = () => {
  const [address, options] = fetched.mock.lastCall ?? [];
  return { path: String(address).replace('https://messages.test', ''), ...options };
};

test.each([
  ['the status', () => answer(404), '/messages/resolve?username=jane_429 -> 404'],
  ['what went wrong on the way', () => fetched.mockRejectedValueOnce(new Error('offline')), 'offline'],
  ['an answer that cannot be read', () => answer(200, '<html>'), /JSON|token/],
])('a failure tells %s', async (_, prepare, message) => {
  prepare();
  await expect(rest.resolveUsername('s', 'jane_429')).rejects.toThrow(message);
});

test('a call without an answer is given up after 15 seconds, even in the middle of its body', async () => {
  jest.useFakeTimers();
  fetched.mockResolvedValueOnce(Object.assign(new Response('{}'), { text: () => new Promise(() => {}) }));
  const call = expect(rest.getFindable('s')).rejects.toThrow(/^\/messages\/findable -> timeout$/);
  await jest.advanceTimersByTimeAsync(15000);
  await call;
  jest.useRealTimers();
});

test('a session travels in the header, except to sign in', async () => {
  answer(200, '{"code":"new"}');
  await rest.mintShareCode('secret').send();
  expect(lastCall()).toMatchObject({
    path: '/messages/sharecode',
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: 'Bearer secret' },
    body: undefined,
  });
  answer(200);
  await rest.redeemHandoff('token');
  expect(lastCall()).toMatchObject({ headers: { 'content-type': 'application/json' }, body: '{"token":"token"}' });
  expect(lastCall().headers).not.toHaveProperty('authorization');
});

test('ids from outside cannot leave their place in a path', async () => {
  const id = '../x?y=1#z';
  const encoded = encodeURIComponent(id);
  for (const [call, path] of [
    [() => rest.fetchKeys('s', id), `/keys/${encoded}`],
    [() => rest.listDeviceBundles('s', id), `/messages/devices/${encoded}/bundles`],
    [() => rest.claimDevicePreKey('s', id, id), `/messages/devices/${encoded}/${encoded}/claim`],
    [() => rest.removeDeviceKey('s', id), `/messages/devices/${encoded}`],
    [() => rest.resolveUserId('s', id), `/messages/user/${encoded}`],
  ] as const) {
    answer(200);
    await call();
    expect(lastCall().path).toBe(path);
  }
});
