import { log } from '#/base/log';
import { growingPauses } from '#/base/wait';
import type { DeviceFindings } from '../core/crypto/manager/deviceFindings';
import { ignoreEnvelope } from '../core/envelope';
import { createPace } from '../core/pace';
import type { RelayFrame } from '../core/relay';
import { relayTime } from '../core/relayTime';
import { type EngineContext, sendQuietly } from './engineContext';
import type { Arrival, Receiving } from './receiving';
import type { Safety } from './safety';
import type { Unreadable } from './unreadable';

/** The encryption begins a new session with a peer at most every 15 seconds; a retry after that can begin another. */
const FIRST_PAUSE_MS = 16_000;
const LONGEST_PAUSE_MS = 5 * 60_000;

type MessageFrame = RelayFrame & { kind: 'message' };
type Pauses = ReturnType<typeof growingPauses>;

/** Takes the relay's frames. Each is acknowledged once what it brought is stored, and never before. */
export function createIntake(
  context: EngineContext,
  { receiving, safety, unreadable }: { receiving: Receiving; safety: Safety; unreadable: Unreadable },
) {
  const { store, relay } = context;
  const { processed } = store;
  /** Ids of frames that are being handled. A second delivery meanwhile is ignored. */
  const inWork = new Set<string>();
  /** Frames whose message has already lowered the count of missing ones. */
  const recovered = new Set<string>();
  /** By frame: the next look at what could not be opened yet. */
  const looks = new Map<string, ReturnType<typeof setTimeout>>();
  const pace = createPace();

  function onMessage(from: string, text: string, frame: string, about: Arrival) {
    if (!receiving.receive(from, text, about) || recovered.has(frame)) return;
    recovered.add(frame);
    unreadable.onRecovered(from);
  }

  /** Gives whether the frame can be acknowledged. */
  async function handle({ id, ciphertext, src, ts }: MessageFrame): Promise<boolean> {
    const findings: DeviceFindings = { keyChanges: [] };
    const sentAt = relayTime(ts);
    await pace();
    const result = await context.manager().onCiphertext(ciphertext, src, findings, sentAt);
    // Shown before the message is filed, so that the notice stands above it.
    safety.showChanges(findings);
    if (!result || context.isClosed()) return false;
    if ('rejected' in result) return true;
    const { peerId } = result;
    if ('text' in result) {
      onMessage(peerId, result.text, id, { sentAt, device: result.fromDevice });
      await store.stored();
      await result.filed();
      return true;
    }
    const { prePhone, ping, pingDevice } = result;
    const isDone = prePhone || ping !== undefined;
    if (prePhone) unreadable.onPrePhone(peerId);
    else unreadable.onUnreadable(peerId, id, !isDone);
    if (ping !== undefined) {
      relay.relaySend(peerId, ping, pingDevice ? { toDevice: pingDevice } : {});
      // The ping itself is sent only once. This envelope carries the same handshake and is repeated until it arrives.
      sendQuietly(context.send(peerId, ignoreEnvelope()), 'crypto');
    }
    await store.stored();
    return isDone;
  }

  /** Handles the frame again after a pause, since the relay offers it again only after a reconnection. */
  function lookLater(frame: MessageFrame, pauses: Pauses) {
    if (context.isClosed()) return;
    clearTimeout(looks.get(frame.id));
    const look = setTimeout(() => take(frame, pauses), pauses.next());
    looks.set(frame.id, look);
  }

  function take(frame: RelayFrame, pauses = growingPauses(FIRST_PAUSE_MS, LONGEST_PAUSE_MS)) {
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
          if (!isDone) return lookLater(frame, pauses);
          processed.add(id);
          relay.relayRecv(id);
        },
        // The relay keeps the frame, and offers it again at the next connection.
        (error) => log.error('receive', 'a message could not be filed', error),
      )
      .finally(() => inWork.delete(id));
  }

  return {
    take: (frame: RelayFrame) => take(frame),
    close() {
      for (const look of looks.values()) clearTimeout(look);
    },
  };
}
