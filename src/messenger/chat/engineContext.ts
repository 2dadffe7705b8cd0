import { log } from '#/base/log';
import type { CryptoManager } from '../core/crypto/cryptoManager';
import type { EnvelopeSender } from '../core/envelopeSender';
import type { fanoutDelays } from '../core/groupSend';
import type { MessengerSession, Rest } from '../core/rest';
import type { MessengerAuth } from '../core/session';
import type { TileSeams } from '../seams/tileSeams';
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
  /** Encrypts an envelope for every device of the receiver and repeats it until it arrives. */
  send: EnvelopeSender['encryptAndRelay'];
  sendLater: EnvelopeSender['sendLater'];
  /** Sends a frame if there is a connection, and gives whether it was sent. */
  relayNow(to: string, ciphertext: string, toDevice: string): boolean;
  noteReceipts: EnvelopeSender['noteReceipts'];
  /** Handles a stored envelope as if it had just arrived. */
  receiveAgain(from: string, text: string, sentAt?: number): void;
}

/** Logs a failure instead of passing it on, for receipts, typing notices and subjects. */
export function sendQuietly(send: Promise<unknown>, what: string) {
  return send.catch((error) => log.warn(what, 'could not be sent', error));
}
