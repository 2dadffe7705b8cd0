import { ignoreEnvelope } from '../core/envelope';
import type { RelayFrame } from '../core/relay';
import { type EngineContext, reasonOf, sendQuietly } from './engineContext';
import type { Receiving } from './receiving';
import { KeyChangeHold, type Safety } from './safety';
import type { Unreadable } from './unreadable';

type MessageFrame = RelayFrame & { kind: 'message' };

/** Takes the relay's frames. Each is acknowledged once what it brought is stored, and never before. */
export function createIntake(
  context: EngineContext,
  { receiving, safety, unreadable }: { receiving: Receiving; safety: Safety; unreadable: Unreadable },
) {
  const { store, relay } = context;
  const { processed } = store;
  /** Frames that are being worked on. Offered again meanwhile, they wait for that. */
  const inWork = new Set<string>();
  /** Each frame counts once for what was missing. */
  const recovered = new Set<string>();

  function onMessage(from: string, text: string, frame: string) {
    if (!receiving.receive(from, text) || recovered.has(frame)) return;
    recovered.add(frame);
    unreadable.onRecovered(from);
  }

  /** Whether the frame is done with. */
  async function handle({ id, ciphertext, src }: MessageFrame): Promise<boolean> {
    const hold = new KeyChangeHold();
    const result = await context.manager().onCiphertext(ciphertext, src, hold);
    // Before the message, so that the notice stands above it.
    safety.showChanges(hold);
    if (!result || context.isClosed()) return false;
    if ('rejected' in result) return true;
    const { peerId } = result;
    if ('text' in result) {
      onMessage(peerId, result.text, id);
      await store.stored();
      await result.filed();
      return true;
    }
    const { prePhone, ping, pingDevice } = result;
    const isDone = prePhone || ping !== undefined;
    if (prePhone) unreadable.onPrePhone(peerId);
    else unreadable.onUnreadable(peerId, isDone ? undefined : id);
    if (ping !== undefined) {
      relay.relaySend(peerId, ping, pingDevice ? { toDevice: pingDevice } : {});
      // The same news once more, in an envelope that goes again if the line loses it.
      sendQuietly(context.send(peerId, ignoreEnvelope()), 'crypto');
    }
    await store.stored();
    return isDone;
  }

  return (frame: RelayFrame) => {
    const { id } = frame;
    if (frame.kind === 'expired') return unreadable.onExpired(id);
    if (processed.has(id)) return relay.relayRecv(id);
    if (inWork.has(id)) return;
    if (frame.src === undefined) {
      context.seams().onDiagnostic?.('sender_stamp_mismatch', { reason: 'missing' });
      return relay.relayRecv(id);
    }
    inWork.add(id);
    handle(frame)
      .then(
        (isDone) => {
          if (!isDone) return;
          processed.add(id);
          relay.relayRecv(id);
        },
        // The relay keeps the frame, and offers it again at the next connection.
        (error) => console.error('[receive] a message could not be filed:', reasonOf(error)),
      )
      .finally(() => inWork.delete(id));
  };
}
