import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fetchWithTimeout, isTimeout } from './http';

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
