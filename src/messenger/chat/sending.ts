import { log } from '#/base/log';
import { wait } from '#/base/wait';
import type { DeviceFindings } from '../core/crypto/manager/deviceFindings';
import { gateSelfSync } from '../core/deviceListWait';
import { mediaChunkEnvelope, messageEnvelope, selfSyncEnvelope } from '../core/envelope';
import type { ChatMedia } from '../core/media';
import { chunkBase64, MEDIA_MAX_BYTES } from '../core/media';
import { advances, newMsgId, partsOf, type Status } from '../core/messages';
import type { Conversations } from './conversations';
import type { Directory } from './directory';
import type { EngineContext } from './engineContext';
import type { People } from './people';
import type { ChatMessage } from './records';
import type { Safety } from './safety';

const RESEND_PAUSE_MS = 4000;

/** Everything about a file but its content. */
interface FileOptions {
  id: string;
  oneTime?: boolean;
  resent?: boolean;
  forwarded?: boolean;
  /** Seconds until it disappears. */
  timer: number;
  groupId?: string;
  /** Whether to send a copy to the account's other devices. */
  ownCopy: boolean;
  /** Asked before each part: the file may have been deleted, or its receiver blocked. */
  isWanted(): boolean;
  /** The first part leaves when this has settled. */
  after?: Promise<unknown>;
}

/** The number of bytes that a base64 text stands for. */
export const byteLength = (b64: string) => (b64.length / 4) * 3 - (b64.endsWith('==') ? 2 : b64.endsWith('=') ? 1 : 0);

interface ShoutThread {
  peerId: string;
  peerHandle: string;
  firstMessage?: string;
  postRef?: string;
}

export type Sending = ReturnType<typeof createSending>;

/** Sends texts and files to one person. A row holds all that is needed to send it again. */
export function createSending(
  context: EngineContext,
  parts: { conversations: Conversations; directory: Directory; people: People; safety: Safety },
) {
  const { me, store, now } = context;
  const { conversations, directory, people, safety } = parts;
  const { messages, timers } = store;
  /** The last message being sent to each person. The next one waits for it, which keeps them in order. */
  const lastSend = new Map<string, Promise<unknown>>();
  const lastResendAt = new Map<string, number>();
  const resending = new Set<string>();

  const setStatus = (peer: string, id: string, status: Status) => messages.patch(peer, id, { status });

  /** Waits until the receiver's device lists can be read. Key changes found on the way are shown before the row. */
  async function waitForDeviceLists(peer: string, id: string) {
    let findings: DeviceFindings = {};
    const isOpen = await gateSelfSync({
      manager: context.manager,
      async check(manager) {
        findings = { keyChanges: [] };
        try {
          await manager.ensureSelfSync();
          await manager.ensurePeersHeld([peer], findings);
        } finally {
          safety.showChanges(findings, id);
        }
      },
    });
    return { isOpen, findings };
  }

  function sendText(peer: string, row: ChatMessage, resent: boolean, findings: DeviceFindings) {
    const { id, text, postRef, oneTime, forwarded } = row;
    const envelope = messageEnvelope(id, text, postRef, oneTime, resent, timers.get(peer), forwarded);
    const copy = selfSyncEnvelope(peer, envelope, now());
    return context.send(peer, envelope, { id, notify: true }, copy, findings);
  }

  /** Gives whether a device of the receiver was reached. Fails at the first chunk that cannot be sent. */
  async function sendFile(to: string, media: ChatMedia, options: FileOptions, findings?: DeviceFindings) {
    const { id, oneTime, resent, forwarded, timer, groupId, ownCopy, isWanted, after } = options;
    if (byteLength(media.b64) > MEDIA_MAX_BYTES) throw new Error('the file is too large');
    const chunks = chunkBase64(media.b64);
    let reached = false;
    for (const [seq, data] of chunks.entries()) {
      if (!isWanted()) throw new Error('the file is gone');
      const envelope = mediaChunkEnvelope({
        id,
        seq,
        total: chunks.length,
        mime: media.mime,
        data,
        name: media.name,
        dur: media.durationMs,
        ...(oneTime && { ot: 1 }),
        ...(resent && { rs: 1 }),
        ...(timer > 0 && { dm: timer }),
        ...(forwarded && { fw: 1 }),
        ...(groupId && { g: groupId }),
      });
      const copy = groupId ? envelope : selfSyncEnvelope(to, envelope, now());
      const relayOptions = { id, notify: seq === 0, isPart: true, after, ...(groupId && { gid: groupId }) };
      const sent = await context.send(to, envelope, relayOptions, ownCopy ? copy : undefined, findings);
      reached ||= sent.reached;
    }
    return reached;
  }

  async function sendRow(peer: string, row: ChatMessage, resent: boolean, findings: DeviceFindings) {
    if (!row.media) return (await sendText(peer, row, resent, findings)).reached;
    const media = await store.files.read(row.media);
    if (!media) throw new Error('the file is gone');
    const { id, oneTime, forwarded } = row;
    const isWanted = () => messages.has(peer, id);
    const options = { id, oneTime, resent, forwarded, timer: timers.get(peer) ?? 0, ownCopy: true, isWanted };
    return sendFile(peer, media, options, findings);
  }

  async function deliver(peer: string, id: string, { resent = false } = {}) {
    setStatus(peer, id, 'sending');
    const before = lastSend.get(peer);
    const send = async () => {
      const { isOpen, findings } = await waitForDeviceLists(peer, id);
      await before;
      const row = messages.row(peer, id);
      if (!row) return;
      if (!isOpen) return setStatus(peer, id, 'failed');
      if (row.expiresAt === undefined) messages.patch(peer, id, conversations.expiryFor(peer));
      try {
        // A message to the own account counts as sent even without another device.
        const reached = (await sendRow(peer, row, resent, findings)) || peer === me;
        // A receipt may have arrived already.
        messages.change(peer, id, (held) =>
          advances(held.status, 'sent') ? { ...held, status: reached ? 'sent' : 'failed' } : held,
        );
      } catch (error) {
        log.warn('send', 'message could not be sent', error);
        setStatus(peer, id, 'failed');
      }
    };
    const sending = send();
    lastSend.set(peer, sending);
    await sending;
    if (lastSend.get(peer) === sending) lastSend.delete(peer);
  }

  function write(peer: string, fields: Omit<ChatMessage, 'id' | 'out' | 'ts' | 'status'>) {
    directory.register(peer);
    conversations.accept(peer);
    const id = newMsgId();
    messages.append(peer, { id, out: true, ts: now(), status: 'sending', ...fields });
    return id;
  }

  const marks = (oneTime?: boolean, forwarded?: boolean): Pick<ChatMessage, 'oneTime' | 'forwarded'> => ({
    ...(oneTime && { oneTime }),
    ...(forwarded && { forwarded }),
  });

  function sendTextMessage(peer: string, text: string, postRef?: string, oneTime?: boolean, forwarded?: boolean) {
    if (!peer) return;
    for (const part of partsOf(text)) {
      deliver(peer, write(peer, { text: part, ...(postRef && { postRef }), ...marks(oneTime, forwarded) }));
    }
  }

  return {
    sendTextMessage,
    sendFile,

    /** Sends a file again that may have been lost, if its row still exists. */
    async resendFile(peer: string, id: string) {
      const row = messages.row(peer, id);
      // Its other parts are still leaving; it is tried again after them.
      if (row?.status === 'sending') throw new Error('the file is still being sent');
      if (!row?.media || row.status !== 'sent') return;
      if (!(await sendRow(peer, row, false, {})) && peer !== me) throw new Error('nobody was reached');
    },

    /**
     * Repeats all messages without a receipt after a new session was made, since they may have been lost with the
     * previous one. Calls within four seconds share one run.
     */
    async resendUnconfirmed(peer: string) {
      if (resending.has(peer)) return;
      resending.add(peer);
      const pause = (lastResendAt.get(peer) ?? 0) + RESEND_PAUSE_MS - now();
      // It is longer only where the phone's clock was set back.
      if (pause > 0 && pause <= RESEND_PAUSE_MS) await wait(pause);
      await lastSend.get(peer);
      resending.delete(peer);
      const unconfirmed = messages.rows(peer).filter((row) => row.out && row.status === 'sent');
      if (unconfirmed.length === 0 || context.isClosed()) return;
      lastResendAt.set(peer, now());
      for (const { id } of unconfirmed) deliver(peer, id, { resent: true });
    },

    actions: {
      readMedia: store.files.read,

      /** The host hands over a conversation that begins with the answer to a Shout post. */
      acceptShoutThread({ peerId, peerHandle, firstMessage = '', postRef }: ShoutThread) {
        people.actions.registerPeer(peerId, peerHandle);
        sendTextMessage(peerId, firstMessage, postRef);
      },

      send: (peer: string, text: string, oneTime?: boolean, forwarded?: boolean) =>
        sendTextMessage(peer, text, undefined, oneTime, forwarded),

      sendMedia(peer: string, media: ChatMedia, oneTime?: boolean, forwarded?: boolean) {
        if (!peer || !media.b64) return;
        const id = write(peer, { text: '', media: store.files.keep(media), ...marks(oneTime, forwarded) });
        if (byteLength(media.b64) > MEDIA_MAX_BYTES) setStatus(peer, id, 'failed');
        else deliver(peer, id);
      },

      retry(peer: string, id: string) {
        if (messages.row(peer, id)?.status === 'failed') deliver(peer, id);
      },
    },
  };
}
