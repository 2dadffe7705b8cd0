import { startForTest, type TestServer } from '../testing.ts';
import { GUIDE_TEXTS } from './texts/index.ts';

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
});
afterAll(() => standIn.server.close());

const ask = async (username: string, path: string) => {
  const { accessToken } = await standIn.signIn(username);
  return fetch(standIn.server.url + path, { headers: { authorization: `Bearer ${accessToken}` } });
};

it('gives the written guide to verified members only, in ten sections', async () => {
  for (const lang of Object.keys(GUIDE_TEXTS)) {
    const page = await (await ask('noor', `/guide/html?lang=${lang}`)).text();
    expect(page).toContain(`<html lang="${lang}">`);
    expect(page.match(/<section /g)).toHaveLength(10);
  }
  expect((await ask('rafa', '/guide/html?lang=en')).status).toBe(403);
  expect((await ask('noor', '/guide/html?lang=__proto__')).status).toBe(400);
});

it.each([
  ['bytes=0-', 206, 'bytes 0-LAST/SIZE'],
  ['bytes=10-19', 206, 'bytes 10-19/SIZE'],
  ['bytes=-5', 206, 'bytes TAIL-LAST/SIZE'],
  ['bytes=10-999999999', 206, 'bytes 10-LAST/SIZE'],
  ['bytes=999999999-', 416, 'bytes */SIZE'],
  ['bytes=-', 200, null],
])('answers the range %s of a video', async (range, status, contentRange) => {
  const { url } = await (await ask('noor', '/guide/tour-video?lang=th')).json();
  const whole = Buffer.from(await (await fetch(url)).arrayBuffer());
  const response = await fetch(url, { headers: { range } });
  const part = Buffer.from(await response.arrayBuffer());

  const size = whole.length;
  const expected = contentRange
    ?.replace('SIZE', `${size}`)
    .replace('LAST', `${size - 1}`)
    .replace('TAIL', `${size - 5}`);
  expect([response.status, response.headers.get('content-range')]).toEqual([status, expected ?? null]);
  const [, from, to] = /(\d+)-(\d+)/.exec(expected ?? '') ?? [];
  if (from && to) expect(part.equals(whole.subarray(Number(from), Number(to) + 1))).toBe(true);
});
