import type { ChatMessage } from '../../chat/records';
import { attachmentsOf } from './report';

test('a message that arrived late is reported with the time at which it was written', () => {
  const late: ChatMessage = { id: 'm1', text: 'I know where you live', out: false, ts: 2000, sentAt: 1000 };
  expect(attachmentsOf([late], new Set(['m1']))).toEqual([
    { id: 'm1', from: 'reported', body: 'I know where you live', ts: 1000 },
  ]);
});
