/*
 * Checks the number lookup from the inside out: first the pure parts, which decode a verdict, find
 * and normalise numbers, and word and sort contacts, then the gateway calls, which go over HTTP to
 * a local test server. The pure parts are imported once at the top. The gateway tests load the
 * module afresh through `open`, since its key and address are fixed at import. They steer the
 * server through its `/control` paths and read back from there what was asked of it.
 */
import { type CountryCode, getExampleNumber } from 'libphonenumber-js';
import examples from 'libphonenumber-js/examples.mobile.json';
import { startForTest, type TestServer } from '../../../standin/testing.ts';
import { type ContactCheckRow, contactTimeKey, sortRows } from './contacts';
import { detectNumbers, normaliseGB, numbersFromText } from './numbers';
import { decodeResult } from './verdictCode';

const APP_KEY = 'f'.repeat(64);

describe('a verdict code', () => {
  // The first four digits are the count, the last four the mask: 000a is binary 1010, so bits 1
  // and 3, and 0401 is bits 10 and 0. f800 sets only bits 11 to 15, which have no name, so three
  // reports come without a category. 65546 equals 0x0001000a, but a code has to be a string.
  test.each([
    ['0001000a', { flagged: true, count: 1, categories: ['aggressive_threatening', 'violence_assault'] }],
    ['0001000A', { flagged: true, count: 1, categories: ['aggressive_threatening', 'violence_assault'] }],
    ['00050401', { flagged: true, count: 5, categories: ['time_waster', 'other'] }],
    ['00000000', { flagged: false, count: 0, categories: [] }],
    ['0003f800', { flagged: true, count: 3, categories: [] }],
    ['ffff0000', { flagged: true, count: 65535, categories: [] }],
    ['0001a', null],
    ['0001000g', null],
    ['0001000a\n', null],
    [65546, null],
  ])('%j means %j', (code, verdict) => {
    expect(decodeResult(code)).toEqual(verdict);
  });

  // ffff sets all sixteen bits and so brings all eleven names, yet the flag follows the count
  // alone, which is 0 here.
  test('without a report does not flag, whatever its bits say', () => {
    expect(decodeResult('0000ffff')).toMatchObject({ flagged: false, categories: { length: 11 } });
  });
});

describe('numbers in a text', () => {
  // The rows pair ways of writing a number that must be read with figures that must not: hours,
  // prices, dates, bank details, file names and card numbers. A line break ends a number, while
  // invisible characters and other minus signs between its digits do not.
  test.each([
    ['call 07700 900123 at 8', ['+447700900123']],
    ['07700 900123 8pm', ['+447700900123']],
    ['room 14 07700 900123 £150', ['+447700900123']],
    ['07700 900123 07700 900456', ['+447700900123', '+447700900456']],
    ['07700 900123, again +44 (0)7700 900-123', ['+447700900123']],
    ['15/03/2027 07700 900123 20:00', ['+447700900123']],
    ['โทร07700900123นะ', ['+447700900123']],
    ['my no is07700900123x', ['+447700900123']],
    ['๐๗๗๐๐ ๙๐๐๑๒๓', ['+447700900123']],
    ['＋６６ ８１ ２３４ ５６７８', ['+66812345678']],
    ['020 7946 0123 or +1 (202) 555-0123 or 0066 81 234 5678', ['+442079460123', '+12025550123', '+66812345678']],
    ['https://wa.me/447700900123', ['+447700900123']],
    ['\u202a07700\u200b900123\u202c 07700−900−456', ['+447700900123', '+447700900456']],
    ['4407700900123', ['+447700900123']],
    ['+43 660 1234567 8pm', ['+436601234567']],
    ['07700\n900123', []],
    ['4111 1111 1111 1111 exp 03/29', []],
    ['sort 20-30-40 acc 12345678, £1,200, 2027-03-15 18:30', []],
    ['img_20270315183012.jpg https://example.com/1234567890123456789', []],
    ['', []],
    [null, []],
  ])('%j holds %j', (text, numbers) => {
    expect(detectNumbers(text).map(({ e164 }) => e164)).toEqual(numbers);
  });

  // One example mobile for each country in the library's table, as E.164 and as written with
  // spaces. The written form splits into several groups, so it also tests how groups are joined.
  const MOBILES = Object.keys(examples).map((country) => {
    const mobile = getExampleNumber(country as CountryCode, examples);
    return [country, mobile?.number ?? '', mobile?.formatInternational() ?? ''] as const;
  });
  const numbersIn = (text: string) => detectNumbers(text).map(({ e164 }) => e164);

  // Alone, a number must give exactly itself. Beside "2 hours" or "09.00" a further reading is
  // allowed, because the figures may fit into the number, but the true one has to be among them.
  test('of every country are found beside an hour or a count, and bring no second one alone', () => {
    for (const [country, e164, written] of MOBILES) {
      for (const form of [written, e164]) {
        expect([country, numbersIn(form)]).toEqual([country, [e164]]);
        expect([country, numbersIn(`${form} 2 hours`)]).toEqual([country, expect.arrayContaining([e164])]);
        expect([country, numbersIn(`09.00 ${form}`)]).toEqual([country, expect.arrayContaining([e164])]);
      }
    }
  });

  test('are all given where the figures beside one can be read into it', () => {
    // The closing 1 still makes a valid number, so the longest reading is taken first; as 1 is a
    // short group, the reading without it is added too. Both start at the same place, and the
    // stable sort keeps the longer one ahead.
    expect(numbersIn('+353 87 123 4567 1 hour')).toEqual(['+3538712345671', '+353871234567']);
    // "09.00 020 7946" joins to 09000207946, a valid number. The true one begins inside that
    // reading but ends one group later, which is why it is still tried.
    expect(numbersIn('09.00 020 7946 0999')).toEqual(['+449000207946', '+442079460999']);
  });

  test('are found in a long list, and none in figures without end: that text counts as unchecked', () => {
    expect(numbersIn(MOBILES.map(([, , written]) => written).join(' '))).toHaveLength(
      new Set(MOBILES.map(([, e164]) => e164)).size,
    );
    // Each piece is repeated to about 100,000 characters. The time limit guards the cap on parser
    // calls and the patterns: without the cap, such a text could hold up the app for seconds.
    for (const endless of ['0 2 ', '9 ', '(0)', '+4420 ']) {
      const text = endless.repeat(100_000 / endless.length);
      const start = performance.now();
      expect(detectNumbers(text)).toEqual([]);
      expect(performance.now() - start).toBeLessThan(1500);
    }
    // `detectNumbers` turns too many candidates into an empty list, but `numbersFromText` lets the
    // error through, so that its caller can tell "none found" from "not checked".
    expect(() => numbersFromText('0 2 '.repeat(25_000))).toThrow();
  });

  test('are told with their place and as people write them', () => {
    const text = 'Ask for Dan: 07700 900123 8pm';
    // The places must fit the text as it was given, although "8pm" is blanked out before the
    // search. The default makes an empty result fail at the comparison instead of while it is
    // unpacked.
    const [{ startsAt, endsAt } = { startsAt: 0, endsAt: 0 }] = detectNumbers(text);
    expect(text.slice(startsAt, endsAt)).toBe('07700 900123');
    expect(numbersFromText('+447700900123 +442079460123')).toEqual([
      { e164: '+447700900123', display: '07700 900123' },
      { e164: '+442079460123', display: '020 7946 0123' },
    ]);
  });

  // A prefix is cut only where a plus, or a 0 with at least eight more digits, follows. In
  // 14102079460123 that leaves 02079460123.
  test.each([
    ['141 07700 900123', '+447700900123'],
    ['1470+44 7700 900123', '+447700900123'],
    ['14102079460123', '+442079460123'],
    // An American number, written without its plus.
    ['1 410 555 0123', undefined],
  ])('%j is the number %j, whether the caller hid her own or not', (dialled, e164) => {
    expect(normaliseGB(dialled)?.e164).toBe(e164);
  });

  test('a text that is no number has no written form', () => {
    for (const stored of [null, '', 'Unknown', '-2', '84433', 'BANK']) expect(normaliseGB(stored)).toBeNull();
  });
});

describe('a contact', () => {
  // Half past midnight, local time (month 2 is March), sets calendar days against hours: 90
  // minutes ago is 23:00 the day before, so "yesterday", and 25 hours ago is 23:30 two dates back.
  // Minutes are tested before days, so 59 minutes stay minutes across midnight. A time in the
  // future, as from a clock set wrong, counts as now.
  const now = new Date(2027, 2, 15, 0, 30).getTime();
  const minutes = 60_000;
  test.each([
    [-5 * minutes, 'just_now', 0],
    [59_000, 'just_now', 0],
    [20 * minutes, 'min_ago', 20],
    [59 * minutes, 'min_ago', 59],
    [90 * minutes, 'yesterday', 0],
    [25 * 60 * minutes, 'days_ago', 2],
  ])('%d ms ago, seen at half past midnight, is %s (%d)', (ago, key, count) => {
    expect(contactTimeKey(now - ago, now)).toEqual({ key: `caveoCheck.time.${key}`, count });
  });

  test('of the same day is told in hours', () => {
    const noon = new Date(2027, 2, 15, 12).getTime();
    expect(contactTimeKey(noon - 61 * minutes, noon)).toEqual({ key: 'caveoCheck.time.hr_ago', count: 1 });
  });

  test('stands among the flagged first, then by time, else where it stood', () => {
    const row = (e164: string, flagged: boolean, at?: number): ContactCheckRow => ({
      e164,
      display: e164,
      at,
      verdict: { flagged, count: Number(flagged), categories: [] },
    });
    // The flagged b and e have no time, which counts as 0, so they follow d with its 1 and keep
    // their own order. Then c with 9 precedes a with 5.
    const rows = [row('a', false, 5), row('b', true), row('c', false, 9), row('d', true, 1), row('e', true)];
    expect(sortRows(rows).map(({ e164 }) => e164)).toEqual(['d', 'b', 'e', 'c', 'a']);
  });
});

describe('the gateway', () => {
  let standIn: TestServer;
  // The mocked phone history reads this variable when it is called, so a test may set it at any
  // time before the check runs.
  let history: { number: string; kind: string; at: number }[] = [];
  beforeAll(async () => {
    standIn = await startForTest();
    process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;
    process.env.EXPO_PUBLIC_LOOKUP_APP_KEY = APP_KEY;
  });
  afterAll(() => standIn.server.close());
  // Rules and recorded requests live in the server, which all these tests share. Without the
  // reset, the counts of batches would include those of earlier tests.
  beforeEach(() => standIn.ask('POST', '/control/reset'));

  // The gateway module copies the key and the address into constants when it loads, so the
  // registry is emptied and the variable set before the `require`. `doMock`, unlike `mock`, is not
  // hoisted and may therefore use `history`.
  const open = (appKey = APP_KEY) => {
    jest.resetModules();
    process.env.EXPO_PUBLIC_LOOKUP_APP_KEY = appKey;
    jest.doMock('#/platform/native/phoneHistory', () => ({ recentContactNumbers: async () => history }));
    return require('./index') as typeof import('./index');
  };
  const batches = async () =>
    (await standIn.ask('GET', '/control/requests')).body.map(
      (call: { body: { numbers: string[] } }) => call.body.numbers,
    );
  // Numbers that differ in their last five digits: index 123 gives +447700900123.
  const many = (count: number) =>
    Array.from({ length: count }, (_, index) => `+4477009${String(index).padStart(5, '0')}`);
  // Sends the same results whatever is asked, so a test can make their number differ from that of
  // the batch.
  const answer = (results: unknown[]) =>
    standIn.ask('POST', '/control/rules', { path: '/lookup/gateway', status: 200, body: { results } });

  test('is asked in batches of 50, one after the other', async () => {
    const verdicts = await open().lookupAll(many(130));
    expect(verdicts.size).toBe(130);
    // Index 123 falls into the third batch, so this also shows that later answers are matched to
    // their own numbers.
    expect(verdicts.get('+447700900123')).toMatchObject({ flagged: true, count: 5 });
    expect((await batches()).map((numbers: string[]) => numbers.length)).toEqual([50, 50, 30]);
    const { body } = await standIn.ask('GET', '/control/requests');
    expect(body[0].headers).toMatchObject({ 'x-app-key': APP_KEY });
    expect(body[0].headers.authorization).toBeUndefined();
  });

  test('leaves out what it cannot answer, and a whole list then fails', async () => {
    const { lookupAll, lookupBatch } = open();
    // The second result does not decode. `lookupBatch` just omits that number, whereas `lookupAll`
    // must fail, or an unanswered number could pass for one without reports.
    await answer(['00010001', null]);
    expect([...(await lookupBatch(APP_KEY, many(2))).keys()]).toEqual([many(1)[0]]);
    await expect(lookupAll(many(2))).rejects.toThrow('lookup_incomplete');
  });

  test('stops at the first batch that fails, and says how', async () => {
    const { lookupAll } = open();
    // One result for a batch of fifty: with lengths that differ, results can no longer be matched
    // to numbers by position. Of the three batches that 120 numbers need, only the first is sent.
    await answer(['00010001']);
    await expect(lookupAll(many(120))).rejects.toThrow('lookup -> shape');
    expect(await batches()).toHaveLength(1);
    await standIn.ask('POST', '/control/reset');
    await standIn.ask('POST', '/control/rules', { path: '/lookup/gateway', status: 429 });
    await expect(lookupAll(many(1))).rejects.toThrow('lookup -> 429');
  });

  test('is never asked without a key', async () => {
    const { lookupAll, lookupBatch } = open('');
    await expect(lookupAll(many(1))).rejects.toThrow('lookup_unavailable');
    expect((await lookupAll([])).size + (await lookupBatch('', many(1))).size).toBe(0);
    expect(await batches()).toHaveLength(0);
  });

  test('is the only one to learn the key and the numbers', async () => {
    const { lookupAll } = open();
    const lines = (['log', 'info', 'warn', 'error', 'debug'] as const).map((level) => jest.spyOn(console, level));
    // The error body repeats the number on purpose: only the status may get into the message.
    // `JSON.stringify` gives {} for an error without enumerable properties of its own, so a number
    // attached to it would show.
    await standIn.ask('POST', '/control/rules', { path: '/lookup/gateway', status: 500, body: { numbers: many(1) } });
    const failure = await lookupAll(many(1)).catch((error) => error);
    // This much may reach a log or an error report.
    expect(`${failure.name} ${failure.message} ${JSON.stringify(failure)}`).toBe('Error lookup -> 500 {}');
    for (const line of lines) expect(line).not.toHaveBeenCalled();
    expect((await standIn.ask('GET', '/control/requests')).body[0].path).toBe('/lookup/gateway');
  });

  test('tells of everybody who was in touch, each once, as they were last', async () => {
    // The first two are one number in two spellings, and the later contact, the text at 300, wins.
    // "DELIVERY" is no number and is dropped. The flagged mobile stands before the landline
    // although that one called later.
    history = [
      { number: '07700 900123', kind: 'call', at: 100 },
      { number: '+447700900123', kind: 'sms', at: 300 },
      { number: '020 7946 0000', kind: 'call', at: 500 },
      { number: 'DELIVERY', kind: 'sms', at: 900 },
    ];
    const { rows, total } = await open().checkRecentContacts();
    expect(total).toBe(2);
    expect(rows.map(({ display, kind, at }) => [display, kind, at])).toEqual([
      ['07700 900123', 'sms', 300],
      ['020 7946 0000', 'call', 500],
    ]);
  });
});
