import type { CryptoManager } from '../core/crypto/cryptoManager';
import type { fanoutDelays } from '../core/groupSend';
import type { RelaySendOptions } from '../core/relay';
import type { MessengerSession, Rest } from '../core/rest';
import type { MessengerAuth } from '../core/session';
import type { TileSeams } from '../host/tileSeams';
import type { ChatStore } from './store/chatStore';

/** What every part of the engine works with. */
export interface EngineContext {
  /** The user id of the account. */
  me: string;
  store: ChatStore;
  rest: Rest;
  session(): MessengerSession;
  relay: MessengerAuth['actions'];
  seams(): TileSeams;
  now(): number;
  isClosed(): boolean;
  fanoutDelays: typeof fanoutDelays;
  /** The encryption of the present session. */
  manager(): CryptoManager;
  send: SendEnvelope;
  /** Hands a frame to the relay if it can go now, and says whether it went. */
  relayNow(to: string, ciphertext: string, toDevice: string): boolean;
  noteReceipts(peer: string, ids: string[]): void;
  /** Takes an envelope that had to wait as if it came now. */
  receiveAgain(from: string, text: string): void;
}

export interface Sent {
  /** A frame went to at least one of the receiver's devices. */
  reached: boolean;
  /** No device of the receiver was left out. */
  complete: boolean;
}

/**
 * Encrypts an envelope for every device of its receiver, with a copy for the account's own other devices. Device lists
 * that were read for a context are not read again for it.
 */
export type SendEnvelope = (
  to: string,
  envelope: string,
  options?: RelaySendOptions,
  ownCopy?: string,
  context?: object,
) => Promise<Sent>;

export const reasonOf = (error: unknown) => (error instanceof Error ? error.message : error);

/** For what may get lost without harm: receipts, typing, subjects. */
export function sendQuietly(send: Promise<unknown>, what: string) {
  send.catch((error) => console.warn(`[${what}] could not be sent:`, reasonOf(error)));
}
