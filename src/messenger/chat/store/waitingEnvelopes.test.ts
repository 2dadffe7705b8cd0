import { createTestPhone } from '../../core/testing';
import { RecordWriter } from './recordWriter';
import { WaitingEnvelopes } from './waitingEnvelopes';

test('what comes while older envelopes are received again is received behind them', async () => {
  const waiting = new WaitingEnvelopes(createTestPhone().store.of('noor'), new RecordWriter());
  const hold = (text: string) => waiting.hold('group', text, { from: 'theo', text });
  for (const text of ['one', 'two']) hold(text);
  const received: string[] = [];
  await waiting.retry('group', (_, text) => {
    received.push(text);
    if (text === 'two') for (const later of ['three', 'four']) hold(later);
  });
  expect(received).toEqual(['one', 'two', 'three', 'four']);
  expect(waiting.topics()).toEqual(new Set());
});
