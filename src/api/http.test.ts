import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { answerError, fetchWithTimeout, isTimeout } from './http';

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

test('a call ends while the phone is locked, although the timers of the script stand still', async () => {
  const { setTimeout } = globalThis;
  const asked: string[] = [];
  jest.useFakeTimers();
  // As the phone's HTTP client does with this header.
  const fetch = jest.spyOn(globalThis, 'fetch').mockImplementation((_, request) => {
    const limit = new Headers(request?.headers).get('Kestrava-Time-Limit') ?? 'none';
    asked.push(limit);
    return new Promise((_, fail) => void setTimeout(() => fail(new Error('timeout')), Number(limit)));
  });
  await expect(fetchWithTimeout(url, {}, 80, 1, 60)).rejects.toThrow('timeout');
  expect(asked).toEqual(['60', '80']);
  fetch.mockRestore();
  jest.useRealTimers();
});

test('an attempt without an answer is repeated, an answer of any status is not', async () => {
  answers.push(hang, (response) => response.writeHead(500).end('down'), hang);
  await expect(fetchWithTimeout(url, {}, 5000, 1, 60)).resolves.toEqual({ status: 500, ok: false, text: 'down' });
  expect(answers).toHaveLength(1);
});

test.each([
  [404, '{"error":{"message":"There is no such alarm.","code":"NOT_FOUND"}}', 'There is no such alarm.', true],
  [403, '{"error":{"code":"SESSION_INVALID","message":null}}', 'Request failed (403)', true],
  [401, '{"error":{}}', 'Request failed (401)', true],
  [401, '', 'Request failed (401)', true],
  [401, '<html>Sign in to the hotel</html>', 'Request failed (401)', false],
  [404, '{"error":{"message":"Not Found","code":404,"status":"NOT_FOUND"}}', 'Request failed (404)', false],
  [403, '{"message":"Forbidden"}', 'Request failed (403)', false],
  [403, '', 'Request failed (403)', false],
  [503, '{"error":{"message":"We are down."}}', 'We are down.', false],
  [502, '<html>Bad gateway</html>', 'Request failed (502)', false],
])('%i with %j reads "%s"; the back end itself has refused: %s', (status, text, message, isRefusal) => {
  expect(answerError(status, text)).toMatchObject({ status, message, isRefusal, isClientError: status < 500 });
});
