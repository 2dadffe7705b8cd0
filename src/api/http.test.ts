import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { ApiError, answerError, ForeignAnswer, fetchWithTimeout, isTimeout, messages } from './http';

const answers: ((response: ServerResponse) => void)[] = [];
const server = createServer((_, response) => answers.shift()?.(response));
let url = '';

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

const hang = () => {};
const hangInBody = (response: ServerResponse) => {
  response.writeHead(200);
  response.write('{"half":');
};

test.each([
  ['headers', hang],
  ['a body', hangInBody],
])('the limit covers %s that never come whole', async (_, stuck) => {
  answers.push(stuck);
  const failure = await fetchWithTimeout(url, {}, 60).catch((error) => error);
  expect(isTimeout(failure)).toBe(true);
});

test('an attempt without an answer is repeated, an answer of any status is not', async () => {
  answers.push(hang, (response) => response.writeHead(500).end('down'), hang);
  await expect(fetchWithTimeout(url, {}, 5000, 1, 60)).resolves.toEqual({ status: 500, ok: false, text: 'down' });
  expect(answers).toHaveLength(1);
});

test.each([
  ['refusal', 404, { error: { message: 'There is no such alarm.', code: 'NOT_FOUND' } }, 'There is no such alarm.'],
  ['refusal', 403, { error: { code: 'SESSION_INVALID', message: null } }, 'Request failed (403)'],
  ['foreign', 404, { error: { message: 'Not Found', code: 404, status: 'NOT_FOUND' } }, messages.unreachable],
  ['foreign', 403, { message: 'Forbidden' }, messages.unreachable],
  ['foreign', 404, { error: 'Not Found' }, messages.unreachable],
  ['foreign', 401, { error: {} }, messages.unreachable],
  ['foreign', 403, null, messages.unreachable],
  ['no answer', 503, { error: { message: 'We are down.' } }, 'We are down.'],
  ['no answer', 502, null, messages.unreachable],
])('a %s: %i with %j', (kind, status, body, message) => {
  const error = answerError(status, body);
  expect(error).toMatchObject({ status, message });
  expect([error.isRefusal, error.isForeign]).toEqual([kind === 'refusal', kind === 'foreign']);
});

test('a success that is not the back end’s is foreign, a dead line is not', () => {
  expect([new ForeignAnswer().isForeign, new ForeignAnswer().isRefusal]).toEqual([true, false]);
  expect([new ApiError(0, '').isForeign, new ApiError(0, '').isRefusal]).toEqual([false, false]);
});
