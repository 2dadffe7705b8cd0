import { translate } from '#/i18n';
import { changeDraft, EMPTY_DRAFT, formatRemaining, newShoutOf, timeText, validate, whichCodes } from './rules';

const t = (key: string, params?: object) => translate('en', key, params as Record<string, number>);
const HOUR = 3_600_000;

test.each([
  ['£50', ['money']],
  ['$ 5', ['money']],
  ['50 quid', ['money']],
  ['80 per night', ['money']],
  ['Room for 3 nights', ['money']],
  ['50\nper night', ['money']],
  ['SW1A 1AA', ['postcode']],
  ['near sw1a1aa, thanks', ['postcode']],
  ['07700 900123', ['phone']],
  ['+44 7700-900-123', ['phone']],
  ['0 7700 900 123 or noor@example.com', ['phone', 'email']],
  ['12 High Street', ['address']],
  ['12 High Street, 07700 900123', ['phone', 'address']],
  ['Sunny room in Leeds, free until Sunday', []],
  ['12 highstreets', []],
])('%j breaks the rules %j', (text, codes) => {
  expect(whichCodes(text)).toEqual(codes);
});

test.each([
  [undefined, ''],
  [0, ''],
  [-HOUR, 'Ending now'],
  [HOUR / 3, '1 hour left'],
  [23.6 * HOUR, '24 hours left'],
  [24 * HOUR, '1 day left'],
  [36 * HOUR, '2 days left'],
])('a shout that ends in %d ms shows %j', (left, text) => {
  const now = Date.UTC(2027, 0, 1);
  expect(formatRemaining(left && now + left, t, now)).toBe(text);
});

test('the day on which a shout comes down is named in the language of the app while it is more than a day away', () => {
  const noon = new Date(2027, 0, 1, 12).getTime();
  expect(timeText(noon + 30 * HOUR, t, 'en', noon)).toBe('Comes down Saturday · 1 day left');
  expect(timeText(noon + 30 * HOUR, t, 'es', noon)).toContain('sábado');
  expect(timeText(noon + 3 * HOUR, t, 'en', noon)).toBe('3 hours left');
  expect(timeText(null, t, 'en', noon)).toBe('');
});

const draft = (...steps: Parameters<typeof changeDraft>[1][]) => steps.reduce(changeDraft, EMPTY_DRAFT);

test.each([
  [draft({ headline: '  ' }), 'A headline is needed.'],
  [draft({ headline: 'x'.repeat(61) }), 'The headline is a little long.'],
  [draft({ headline: 'Call 07700 900123' }), expect.stringMatching(/^No phone numbers/)],
  [draft({ headline: 'A room for £50' }), expect.stringMatching(/^No money/)],
  [draft({ headline: 'A room', note: 'room@example.com' }), expect.stringMatching(/^No email/)],
  [draft({ headline: 'A room', note: 'SW1A 1AA' }), expect.stringMatching(/^No postcodes/)],
  [draft({ headline: 'A room' }), 'Choose need or have.'],
  [draft({ headline: 'A room', offering: false }), null],
  [draft({ headline: 'A question', type: 'ask', note: '12 High Street' }), null],
])('%j cannot be sent: %j', (written, reason) => {
  expect(validate(written)).toEqual(reason);
});

test('a shout tells which rules it broke while it was written, and which it still breaks', () => {
  const written = draft(
    { offering: true },
    { headline: ' Room to share ', note: '12 High Street, £50' },
    { type: 'ask' },
    { note: ' 12 High Street ' },
  );
  expect(newShoutOf(written)).toEqual({
    type: 'ask',
    headline: 'Room to share',
    note: '12 High Street',
    offering: null,
    flags: [
      { code: 'money', removedBeforeSending: true },
      { code: 'address', removedBeforeSending: false },
    ],
  });
  expect(newShoutOf(draft({ headline: 'A room', note: '  ', offering: false }))).toEqual({
    type: 'stay',
    headline: 'A room',
    offering: false,
    flags: [],
  });
});
