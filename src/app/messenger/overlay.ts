import { getFeed } from '#/api/notifications';
import { storage } from '#/platform/storage';

/** The conversation that an answer to a Shout post starts. */
export interface InboundThread {
  peerId: string;
  /** With or without a leading at sign. */
  peerHandle: string;
  postRef: string;
  /** Sent as the first message when it is not blank. */
  firstMessage: string;
}

interface Counts {
  messages: number;
  shoutAnswers: number;
}

interface Target {
  inboundThread: InboundThread | null;
  openConversationPeerId: string | null;
  inboundShareCode: string | null;
}

interface OverlayState extends Target {
  visible: boolean;
  /** Opened at least once in this session: from then on the messenger stays mounted. */
  hasOpened: boolean;
  /** Rises with every opening, so that the messenger notices being opened again. */
  openNonce: number;
  /** No conversation is in front in the messenger. */
  atRoot: boolean;
  unread: Counts;
}

const NO_COUNTS: Counts = { messages: 0, shoutAnswers: 0 };
const NO_TARGET: Target = { inboundThread: null, openConversationPeerId: null, inboundShareCode: null };
const BADGE_KEYS = { messages: 'tileBadge.messages', shoutAnswers: 'tileBadge.shoutAnswers' };

const inBackground = (work: Promise<unknown>) => void work.catch(() => {});

/** Whether and where the messenger lies over the main stack, and what its two badges count. */
export function createMessengerOverlay() {
  let state: OverlayState = {
    ...NO_TARGET,
    visible: false,
    hasOpened: false,
    openNonce: 0,
    atRoot: true,
    unread: NO_COUNTS,
  };
  const listeners = new Set<() => void>();
  let token: string | null = null;
  /** The messenger counts better than the notification feed; once it has spoken, the feed is not asked again. */
  let hasReported = false;

  function update(changes: Partial<OverlayState>) {
    state = { ...state, ...changes };
    for (const listener of listeners) listener();
  }

  async function readLastCounts() {
    const [messages, shoutAnswers] = await Promise.all([
      storage.get(BADGE_KEYS.messages),
      storage.get(BADGE_KEYS.shoutAnswers),
    ]);
    if (state.unread === NO_COUNTS) {
      update({ unread: { messages: Number(messages) || 0, shoutAnswers: Number(shoutAnswers) || 0 } });
    }
  }

  async function countFeed() {
    if (!token || hasReported) return;
    const asked = { token, openNonce: state.openNonce };
    const { items } = await getFeed(token);
    if (hasReported || token !== asked.token || state.openNonce !== asked.openNonce) return;
    const unreadOf = (event: string) => items.filter(({ unread, eventType }) => unread && eventType === event).length;
    update({
      unread: { messages: unreadOf('messages.new_message'), shoutAnswers: unreadOf('shout.answer_received') },
    });
  }

  /** Only the last opening's target is pending. */
  function show(target: Partial<Target>) {
    update({ ...NO_TARGET, ...target, visible: true, hasOpened: true, openNonce: state.openNonce + 1 });
    inBackground(countFeed());
  }

  function reset() {
    hasReported = false;
    update({ ...NO_TARGET, visible: false, hasOpened: false, unread: NO_COUNTS });
    for (const key of Object.values(BADGE_KEYS)) inBackground(storage.remove(key));
  }

  return {
    get: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    start: () => inBackground(readLastCounts()),
    setToken(next: string | null) {
      token = next;
      if (next) inBackground(countFeed());
      else reset();
    },
    actions: {
      /** Shows the messenger at its start page, or starts the conversation of a Shout answer. */
      open: (thread?: InboundThread) => show({ inboundThread: thread ?? null }),
      openConversation: (peerId: string) => show({ openConversationPeerId: peerId }),
      openWithShareCode: (code: string) => show({ inboundShareCode: code }),
      clearInboundThread: () => update({ inboundThread: null }),
      clearOpenConversation: () => update({ openConversationPeerId: null }),
      clearInboundShareCode: () => update({ inboundShareCode: null }),
      /** Hides the messenger; it stays mounted and keeps its place. */
      close: () => update({ visible: false }),
      setAtRoot: (atRoot: boolean) => update({ atRoot }),
      /** What the messenger itself counts. */
      reportBadgeCounts(messages: number, shoutAnswers: number) {
        hasReported = true;
        update({ unread: { messages, shoutAnswers } });
        inBackground(storage.set(BADGE_KEYS.messages, String(messages)));
        inBackground(storage.set(BADGE_KEYS.shoutAnswers, String(shoutAnswers)));
      },
    },
  };
}

export type MessengerOverlay = ReturnType<typeof createMessengerOverlay>;
