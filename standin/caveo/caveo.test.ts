import { inflateSync } from 'node:zlib';
import { type CountryCode, getExampleNumber } from 'libphonenumber-js';
import examples from 'libphonenumber-js/examples.mobile.json';
import { detectNumbers } from '../../src/caveo/lookup/numbers.ts';
import { type Ask, startForTest, type TestServer } from '../testing.ts';

process.env.EXPO_PUBLIC_LOOKUP_APP_KEY = 'k'.repeat(64);

let standIn: TestServer;
let marisol: Ask;
let session: string;
beforeAll(async () => {
  standIn = await startForTest();
});
afterAll(() => standIn.server.close());

const enter = async (username: string) => {
  const main = await standIn.as(username);
  const { body } = await main('POST', '/launcher/handoff-token', { targetApp: 'caveo' });
  const { body: answer } = await standIn.ask('POST', '/caveo/auth/handoff', { token: body.token });
  return answer.sessionToken as string;
};
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  session = await enter('marisol');
  marisol = standIn.askAs(session);
});

const search = async (value: string, type = 'phone') =>
  (await marisol('GET', `/caveo/search/${type}/${encodeURIComponent(value)}`)).body;
const card = (value: string) =>
  fetch(`${standIn.server.url}/caveo/share/card`, {
    method: 'POST',
    headers: { authorization: `Bearer ${session}`, 'content-type': 'application/json' },
    body: JSON.stringify({ type: 'phone', value }),
  });

test('finds the same client however the number is written, and says nothing of who reported', async () => {
  for (const written of ['07700 900123', '+44 (0)7700 900123', '0044-7700-900123', '7700900123']) {
    const found = await search(written);
    expect(found).toMatchObject({ type: 'phone', redFlagCount: 5, greenFlagCount: 1 });
    expect(JSON.stringify(found)).not.toMatch(/u-|member-|reporter/);
  }
  expect(await search('@NightOwl_Dan', 'username')).toMatchObject({ redFlagCount: 3 });
  expect(await search('07700 900999')).toMatchObject({ redFlagCount: 0, greenFlagCount: 0 });
});

test.each([
  ['phone', 'nightowl_dan', 'That is not a phone number.'],
  ['phone', '90012', 'That is not a phone number.'],
  ['phone', '447700900123447700900456', 'That is not a phone number.'],
  ['email', '07700 900123', 'That is not an email address.'],
  ['username', '@', 'That is not a username.'],
])('refuses to search, as %s, for %j: it could only answer that nothing is known', async (type, value, message) => {
  expect(await search(value, type)).toMatchObject({ error: { message } });
});

test('takes a report with photos, serves them, and counts a repeated one once', async () => {
  const send = async () => {
    const form = new FormData();
    form.append('identifierType', 'phone');
    form.append('identifierValue', '07700 900998');
    form.append('category', 'robbery_theft');
    form.append('details', 'เขาเอาเงินไป');
    form.append('photos', new File([Uint8Array.of(1, 2, 3)], 'a.jpg', { type: 'image/jpeg' }));
    const headers = { authorization: `Bearer ${session}` };
    return (await fetch(`${standIn.server.url}/caveo/reports`, { method: 'POST', headers, body: form })).status;
  };
  expect([await send(), await send()]).toEqual([201, 201]);
  const { redFlags } = await search('07700900998');
  expect(redFlags).toHaveLength(1);
  expect(redFlags[0]).toMatchObject({
    category: 'robbery_theft',
    details: 'เขาเอาเงินไป',
    photoUrls: [expect.any(String)],
  });
  const photo = await fetch(redFlags[0].photoUrls[0]);
  expect(photo.headers.get('content-type')).toBe('image/jpeg');
  expect(new Uint8Array(await photo.arrayBuffer())).toEqual(Uint8Array.of(1, 2, 3));
});

test('shows a report only to its author, who can ask for its withdrawal once', async () => {
  const [mine] = (await marisol('GET', '/caveo/reports/mine?limit=1')).body.reports;
  const ask = (as: Ask) => as('POST', `/caveo/reports/${mine.id}/withdrawal`, { reason: 'It was somebody else.' });
  expect((await ask(marisol)).status).toBe(204);
  expect((await ask(marisol)).status).toBe(409);
  const noor = standIn.askAs(await enter('noor'));
  expect((await noor('GET', `/caveo/reports/${mine.id}`)).status).toBe(404);
  expect((await ask(noor)).status).toBe(404);
});

test('draws a card that is a whole PNG file', async () => {
  const answer = await card('07700 900123');
  const png = Buffer.from(await answer.arrayBuffer());
  expect(png.subarray(1, 4).toString()).toBe('PNG');
  const [width, height] = [png.readUInt32BE(16), png.readUInt32BE(20)];
  expect(width / height).toBeCloseTo(25 / 14, 2);
  const pixels = png.subarray(41, 41 + png.readUInt32BE(33));
  expect(inflateSync(pixels)).toHaveLength((width * 3 + 1) * height);
});

test('refuses a card in each of the ways that the app explains', async () => {
  const refusal = async (value: string) => {
    const answer = await card(value);
    return `${answer.status} ${(await answer.json()).error.message}`;
  };
  expect(await refusal('07700 900234')).toBe('422 A card needs at least 3 reports.');
  expect(await refusal('07700 900345')).toMatch(/^422 .*time-waster-only/);
  for (let index = 0; index < 3; index += 1) expect((await card('07700 900123')).status).toBe(200);
  expect(await refusal('07700 900123')).toMatch(/^429 Too many requests\b/);
  await standIn.ask('POST', '/control/clock', { offsetMs: 60_000 });
  for (let index = 0; index < 2; index += 1) expect((await card('07700 900123')).status).toBe(200);
  expect(await refusal('07700 900123')).toBe('429 You can create up to 5 cards per day.');
  await standIn.ask('POST', '/control/caveo/cards', { open: false });
  expect(await refusal('07700 900123')).toBe('403 Card sharing is not available yet.');
});

test('the gateway answers a batch in its order, and only who has the key', async () => {
  const numbers = ['+447700900999', '+447700900345', 'nonsense', '+447700900123'];
  const withKey = standIn.askAs(undefined, { 'x-app-key': 'k'.repeat(64) });
  const { body } = await withKey('POST', '/lookup/gateway', { numbers });
  expect(body).toEqual({ results: ['00000000', '00040001', null, '0005001a'] });
  expect((await standIn.ask('POST', '/lookup/gateway', { numbers })).status).toBe(401);
});

test('a flagged mobile of any country reads flagged in a text with an hour or a count beside it', async () => {
  const withKey = standIn.askAs(undefined, { 'x-app-key': 'k'.repeat(64) });
  for (const country of Object.keys(examples)) {
    const written = getExampleNumber(country as CountryCode, examples)?.formatInternational() ?? '';
    const form = new FormData();
    const answers = {
      identifierType: 'phone',
      identifierValue: written,
      category: 'robbery_theft',
      details: 'Took all.',
    };
    for (const [name, value] of Object.entries(answers)) form.append(name, value);
    const headers = { authorization: `Bearer ${session}` };
    const filed = await fetch(`${standIn.server.url}/caveo/reports`, { method: 'POST', headers, body: form });
    expect([country, filed.status]).toEqual([country, 201]);

    for (const text of [`${written} 2 hours`, `09.00 ${written}`]) {
      const { body } = await withKey('POST', '/lookup/gateway', {
        numbers: detectNumbers(text).map(({ e164 }) => e164),
      });
      expect([text, body.results]).toEqual([text, expect.arrayContaining([expect.stringMatching(/^0001/)])]);
    }
  }
});
