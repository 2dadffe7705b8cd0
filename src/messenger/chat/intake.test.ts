import type { EngineContext } from './engineContext';
import { createIntake } from './intake';

test('a message that the back end does not let anybody judge is looked at until it does, ever less often', async () => {
  jest.useFakeTimers();
  const read: string[] = [];
  const acknowledged: string[] = [];
  let isDown = true;
  const onCiphertext = jest.fn(async () => (isDown ? null : { peerId: 'theo', text: 'help', async filed() {} }));
  const processed = new Set<string>();
  const context = {
    store: { processed, stored: async () => {} },
    relay: { relayRecv: (id: string) => acknowledged.push(id) },
    manager: () => ({ onCiphertext }),
    isClosed: () => false,
  } as unknown as EngineContext;
  const receiving = { receive: (_: string, text: string) => void read.push(text) };
  const intake = createIntake(context, { receiving, safety: { showChanges() {} }, unreadable: {} } as never);
  const frame = { kind: 'message', id: '1', ciphertext: '', ts: 1, src: 'theo' } as const;

  intake.take(frame);
  await jest.advanceTimersByTimeAsync(3_600_000);
  // A new connection offers it again.
  intake.take(frame);
  await jest.advanceTimersByTimeAsync(3_600_000);
  expect(onCiphertext.mock.calls.length).toBeLessThan(40);
  isDown = false;
  await jest.advanceTimersByTimeAsync(300_000);
  expect([read, acknowledged]).toEqual([['help'], ['1']]);
  intake.close();
  jest.useRealTimers();
});
