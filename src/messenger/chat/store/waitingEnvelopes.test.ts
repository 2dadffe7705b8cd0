/*
 * Tests the order in which envelopes are received again: with a key that arrives halfway, with
 * envelopes held during a retry, and over restarts. The receivers steer a running retry from
 * inside by holding envelopes or by calling retry once more.
 */
import { createTestPhone } from '../../core/testing';
import { RecordWriter } from './recordWriter';
import { WaitingEnvelopes } from './waitingEnvelopes';

test('what could not be opened comes before later envelopes when its key arrives between them', async () => {
  const waiting = new WaitingEnvelopes(createTestPhone().store.of('noor'), new RecordWriter());
  const hold = (text: string) => waiting.hold('group', text, { from: 'theo', text });
  for (const text of ['one', 'two', 'three']) hold(text);
  const received: string[] = [];
  let hasKey = false;
  function receive(_: string, text: string) {
    if (hasKey) return received.push(text);
    // Holding it again under the same id marks it as wanted, so the running retry leaves it in
    // place.
    hold(text);
    hasKey = text === 'two';
    // The inner call only clears the list of tried envelopes and returns. The outer loop then
    // begins again with 'one', which was held a moment ago and can now be received.
    return hasKey && waiting.retry('group', receive);
  }
  await waiting.retry('group', receive);
  expect(received).toEqual(['one', 'two', 'three']);
  expect(waiting.topics()).toEqual(new Set());
});

test('what comes while older envelopes are received again is received behind them', async () => {
  const waiting = new WaitingEnvelopes(createTestPhone().store.of('noor'), new RecordWriter());
  const hold = (text: string) => waiting.hold('group', text, { from: 'theo', text });
  for (const text of ['one', 'two']) hold(text);
  const received: string[] = [];
  await waiting.retry('group', (_, text) => {
    received.push(text);
    // Held during the last envelope's turn, these two are untried when the loop looks for the next
    // one.
    if (text === 'two') for (const later of ['three', 'four']) hold(later);
  });
  expect(received).toEqual(['one', 'two', 'three', 'four']);
  expect(waiting.topics()).toEqual(new Set());
});

test('what waits keeps its order over restarts, also where the clock is set back between them', async () => {
  const records = createTestPhone().store.of('noor');
  const writer = new RecordWriter();
  const start = async () => {
    // load() lists the stored files, so writes of the previous instance have to be finished first.
    await writer.stored();
    const waiting = new WaitingEnvelopes(records, writer);
    await waiting.load();
    return waiting;
  };
  const texts = Array.from({ length: 20 }, (_, count) => `text ${count}`);
  const hold = (waiting: WaitingEnvelopes, some: string[]) => {
    for (const text of some) waiting.hold('group', text, { from: 'theo', text });
  };
  hold(await start(), texts.slice(0, 10));
  // The clock stands still an hour back, so the second ten are named from the latest time that
  // load() found, one millisecond further each.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() - 3_600_000);
  hold(await start(), texts.slice(10));
  clock.mockRestore();
  const received: string[] = [];
  await (await start()).retry('group', (_, text) => void received.push(text));
  expect(received).toEqual(texts);
});
