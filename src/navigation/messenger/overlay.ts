import { readBackupState } from '#/api/backupState';
import { getFeed } from '#/api/notifications';
import { inBackground } from '#/inBackground';
import { storage } from '#/platform/storage';
import { createStore } from '#/store';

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
  /** The oldest answer that the messenger has not taken yet: it may have to ask for a handle first. */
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
const BADGE_KEYS = { messages: 'tileBadge.messages', shoutAnswers: 'tileBadge.shoutAnswers' } as const;

/** Whether and where the messenger lies over the main stack, and what its two badges count. */
export function createMessengerOverlay() {
  const { get, patch, subscribe } = createStore<OverlayState>({
    ...NO_TARGET,
    visible: false,
    hasOpened: false,
    openNonce: 0,
    atRoot: true,
    unread: NO_COUNTS,
  });
  let token: string | null = null;
  /** The messenger's own counts are exact. Once it has reported them, the notification feed is no longer counted. */
  let hasReported = false;
  let waitingThreads: InboundThread[] = [];

  async function readLastCounts() {
    const [messages, shoutAnswers] = await Promise.all([
      storage.get(BADGE_KEYS.messages),
      storage.get(BADGE_KEYS.shoutAnswers),
    ]);
    if (get().unread === NO_COUNTS) {
      patch({ unread: { messages: Number(messages) || 0, shoutAnswers: Number(shoutAnswers) || 0 } });
    }
  }

  async function countFeed() {
    if (!token || hasReported) return;
    const asked = { token, openNonce: get().openNonce };
    const { items } = await getFeed(token);
    if (hasReported || token !== asked.token || get().openNonce !== asked.openNonce) return;
    const unreadOf = (event: string) => items.filter(({ unread, eventType }) => unread && eventType === event).length;
    patch({
      unread: { messages: unreadOf('messages.new_message'), shoutAnswers: unreadOf('shout.answer_received') },
    });
  }

  /** Only the last call's target is kept. Shout answers are all kept: they hold texts that the user has written. */
  function show(target: Partial<Target>) {
    // A call or a link may have been looked up while the session ended.
    if (!token) return;
    patch({
      ...NO_TARGET,
      inboundThread: waitingThreads[0] ?? null,
      ...target,
      visible: true,
      hasOpened: true,
      openNonce: get().openNonce + 1,
    });
    inBackground(countFeed());
  }

  function reset() {
    hasReported = false;
    waitingThreads = [];
    patch({ ...NO_TARGET, visible: false, hasOpened: false, unread: NO_COUNTS });
  }

  return {
    get,
    subscribe,
    start: () => inBackground(readLastCounts()),
    setToken(next: string | null) {
      token = next;
      if (next) inBackground(countFeed());
      else reset();
    },
    /** The messenger's backup depends on the password: where there is one, the messenger starts hidden and renews it. */
    async followPassword() {
      const backup = await readBackupState();
      if (backup?.enabled && token) patch({ hasOpened: true });
    },
    actions: {
      /** Shows the messenger at its start page, or starts the conversation of a Shout answer. */
      open(thread?: InboundThread) {
        if (thread && token) waitingThreads.push(thread);
        show({});
      },
      openConversation: (peerId: string) => show({ openConversationPeerId: peerId }),
      openWithShareCode: (code: string) => show({ inboundShareCode: code }),
      /** The messenger has taken the thread; the next one follows. */
      clearInboundThread() {
        waitingThreads.shift();
        patch({ inboundThread: waitingThreads[0] ?? null });
      },
      clearOpenConversation: () => patch({ openConversationPeerId: null }),
      clearInboundShareCode: () => patch({ inboundShareCode: null }),
      /** Shows the messenger as it stands, for a call that rings in it. */
      bringToFront() {
        if (token && get().hasOpened) patch({ visible: true });
      },
      /** Hides the messenger; it stays mounted and keeps its place. */
      close: () => patch({ visible: false }),
      setAtRoot: (atRoot: boolean) => patch({ atRoot }),
      /** What the messenger itself counts. */
      reportBadgeCounts(messages: number, shoutAnswers: number) {
        if (!token) return;
        hasReported = true;
        patch({ unread: { messages, shoutAnswers } });
        inBackground(storage.set(BADGE_KEYS.messages, String(messages)));
        inBackground(storage.set(BADGE_KEYS.shoutAnswers, String(shoutAnswers)));
      },
    },
  };
}

export type MessengerOverlay = ReturnType<typeof createMessengerOverlay>;
