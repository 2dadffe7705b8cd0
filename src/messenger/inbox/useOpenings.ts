import { useContext, useEffect, useRef } from 'react';
import { inBackground } from '#/base/inBackground';
import type { InboundThread } from '#/navigation';
import { useChat } from '../chat/useChat';
import { records } from '../core/recordStore';
import { useMessengerStack } from '../navigation/routes';
import { TileContext } from '../seams/tileSeams';
import { stubFor, stubOf } from './stubs';

const SHARE_CODE_ONCE = 'openShareCodeOnce';
/** How long the message behind a notification is waited for. */
const LATE_MESSAGE_MS = 10_000;

/**
 * Opens what the app around the messenger hands over, once each: an answer to a Shout post, the conversation behind a
 * notification, a contact's code. The order of the effects matters: an opening first leads back to `Home`, and what came
 * with it then opens on top.
 */
export function useOpenings(reset: () => void) {
  const stack = useMessengerStack();
  const seams = useContext(TileContext);
  const { openNonce = 0, inboundThread, openConversationPeerId, inboundShareCode } = seams;
  const { acceptShoutThread } = useChat();
  const asked = useChat((chat) =>
    [...chat.conversations(), ...chat.requests()].find(({ userId }) => userId === openConversationPeerId),
  );
  const group = useChat((chat) => chat.groupFor(openConversationPeerId ?? '')?.id);
  const handled = useRef<{ thread?: InboundThread; conversation?: string; code?: string }>({});

  useEffect(() => {
    // A report that is still being written stays, and what is opened next comes on top of it.
    if (stack.getState().routes.some(({ name }) => name === 'Report')) return;
    if (stack.canGoBack()) stack.popTo('Home');
    reset();
  }, [openNonce]);

  useEffect(() => {
    if (!inboundThread || handled.current.thread === inboundThread) return;
    handled.current.thread = inboundThread;
    const { peerId } = inboundThread;
    // The board gives the bare name.
    const peerHandle = inboundThread.peerHandle.replace(/^@?/, '@');
    acceptShoutThread({ ...inboundThread, peerHandle });
    stack.navigate('Conversation', { origin: 'shout', conversation: stubFor(peerId, peerHandle, { time: 'now' }) });
    seams.onInboundConsumed?.();
  }, [inboundThread]);

  // The message behind a notification may still be on its way.
  useEffect(() => {
    const key = openConversationPeerId && `${openNonce}:${openConversationPeerId}`;
    if (!key || handled.current.conversation === key) return;
    const finish = () => {
      handled.current.conversation = key;
      seams.onConversationOpened?.();
    };
    if (!group && !asked) {
      const timer = setTimeout(finish, LATE_MESSAGE_MS);
      return () => clearTimeout(timer);
    }
    reset();
    if (group) stack.navigate('GroupThread', { groupId: group });
    else if (asked) stack.navigate('Conversation', { origin: 'list', conversation: stubOf(asked) });
    finish();
  }, [openConversationPeerId, openNonce, group, asked?.userId]);

  useEffect(() => {
    const key = inboundShareCode && `${openNonce}:${inboundShareCode}`;
    if (!key || handled.current.code === key) return;
    handled.current.code = key;
    reset();
    stack.navigate('Discovery', { shareCode: inboundShareCode });
    seams.onShareCodeConsumed?.();
  }, [inboundShareCode, openNonce]);

  // "Show me my share code", chosen together with the handle.
  useEffect(() => {
    const open = async () => {
      if (!(await records.loadPlain(SHARE_CODE_ONCE))) return;
      await records.savePlain(SHARE_CODE_ONCE, false);
      stack.navigate('ShareCode');
    };
    inBackground(open());
  }, []);
}
