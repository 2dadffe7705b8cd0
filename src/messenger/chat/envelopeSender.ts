/*
 * Encrypts an envelope for its receiver, with an own copy if given, and hands each frame to the
 * relay once, without repeating.
 */
import type { CryptoManager } from '../core/crypto/cryptoManager';
import type { MessengerAuth } from '../core/session';
import type { SendEnvelope } from './engineContext';

export const createEnvelopeSender = ({
  manager,
  relay,
}: {
  manager(): CryptoManager;
  relay: MessengerAuth['actions'];
}): SendEnvelope =>
  async function encryptAndRelay(to, envelope, options = {}, ownCopy) {
    const frames = await manager().encryptToAll(to, envelope, ownCopy);
    for (const frame of frames) {
      // Only the receiver's frames may notify, not those of the own copy.
      const notify = frame.to === to && options.notify;
      relay.relaySend(frame.to, frame.ciphertext, { ...options, notify, toDevice: frame.toDevice });
    }
    // False if no frame was made for the receiver.
    const reached = frames.some((frame) => frame.to === to);
    return { reached, complete: reached };
  };
