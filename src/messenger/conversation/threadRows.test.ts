import type { ChatMessage } from '../chat/records';
import { layoutOf, rowsOf } from './threadRows';

const MINUTE = 60_000;
const at = (minutes: number, changes: Partial<ChatMessage> = {}): ChatMessage => ({
  id: String(minutes),
  text: 'text',
  out: false,
  ts: 1_000_000 + minutes * MINUTE,
  ...changes,
});
const layouts = (...messages: ChatMessage[]) => rowsOf(messages).map(layoutOf);
const places = (...messages: ChatMessage[]) => layouts(...messages).map(({ place, gapAbove }) => [place, gapAbove]);

test('texts within 15 minutes of the one before make one stack, however long it gets', () => {
  expect(places(at(0, { out: true }), at(10), at(20), at(30))).toEqual([
    ['single', 0],
    ['first', 13],
    ['mid', 3],
    ['last', 3],
  ]);
});

test.each([
  ['exactly 15 minutes', at(15), 'first'],
  ['a moment more', at(15, { ts: at(15).ts + 1 }), 'single'],
  ['the other side', at(1, { out: true }), 'single'],
  ['a photo', at(1, { media: { mime: 'image/png', file: 'f', size: 1 } }), 'single'],
  ['a sealed text', at(1, { oneTime: true }), 'single'],
  ['an opened one-time text', at(1, { spent: true, text: '' }), 'single'],
])('a text and %s', (_, next, place) => {
  expect(layouts(at(0), next)[0]?.place).toBe(place);
});

test('a failed text stands alone, and nothing is spaced after a changed phone', () => {
  const own = (minutes: number, changes?: Partial<ChatMessage>) => at(minutes, { out: true, ...changes });
  expect(places(own(0), own(1, { status: 'failed' }), own(2)).map(([place]) => place)).toEqual([
    'single',
    'single',
    'single',
  ]);
  expect(layouts(at(0, { system: 'phoneChanged', text: '' }), at(1))[1]?.gapAbove).toBe(0);
});

test('a day begins with its first message, and ends a stack', () => {
  const on = (day: number, hour: number, minute = 0) => at(0, { ts: new Date(2030, 2, day, hour, minute).getTime() });
  const rows = layouts(on(1, 9), on(1, 23, 55), on(2, 0, 5), on(2, 8), on(4, 8));
  expect(rows.map(({ beginsDay }) => beginsDay)).toEqual([false, false, true, false, true]);
  expect(rows[1]?.place).toBe('single');
});

test('a new message changes its own row and the one before it', () => {
  const messages = [at(0), at(1), at(2)];
  const [before, after] = [rowsOf(messages), rowsOf([...messages, at(3)])];
  expect(after.map((row, index) => row === before[index])).toEqual([true, true, false, false]);
});
