import { backEndNow } from '#/api/backEndClock';
import { getFeed } from '#/api/notifications';
import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';
import { storage } from '#/platform/storage';
import { order } from '../order';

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

/** The one call that there can be, as far as it matters outside the messenger. */
export type CallPhase = 'none' | 'ringing' | 'taken' | 'ended';

interface OverlayState extends Target {
  /** Answers to Shout posts that the messenger has not taken yet, oldest first. */
  waitingThreads: readonly InboundThread[];
  /** Follows from the next two. */
  visible: boolean;
  /** The user has opened it and not left it. */
  isWanted: boolean;
  /** The page of a call has come up in it by itself. */
  isNeededByCall: boolean;
  callPhase: CallPhase;
  /** Mounted, whether or not it was ever in sight: from then on it stays so until the session ends. */
  hasOpened: boolean;
  /** Rises with every opening, so that the messenger notices being opened again; 0 until the user opens it in this session. */
  openNonce: number;
  /** No conversation is in front in the messenger. */
  atRoot: boolean;
  unread: Counts;
}

const NO_COUNTS: Counts = { messages: 0, shoutAnswers: 0 };
const NO_TARGET: Target = { inboundThread: null, openConversationPeerId: null, inboundShareCode: null };

/** What the messenger itself has counted, and when by the clock of the back end, as the feed's items have it. */
interface OwnCounts extends Counts {
  countedAt: number;
}
const BADGE_KEYS = {
  messages: 'tileBadge.messages',
  shoutAnswers: 'tileBadge.shoutAnswers',
  countedAt: 'tileBadge.countedAt',
} as const satisfies Record<keyof OwnCounts, string>;

/** Whether and where the messenger lies over the main stack, and what its two badges count. */
export function createMessengerOverlay() {
  const { get, patch, subscribe } = createStore<OverlayState>({
    ...NO_TARGET,
    waitingThreads: [],
    visible: false,
    isWanted: false,
    isNeededByCall: false,
    callPhase: 'none',
    hasOpened: false,
    openNonce: 0,
    atRoot: true,
    unread: NO_COUNTS,
  });
  let token: string | null = null;
  /** From before the app was closed. */
  let lastCounts: Promise<OwnCounts> = Promise.resolve({ ...NO_COUNTS, countedAt: 0 });
  /** The messenger's own counts are exact. Once it has reported them, the notification feed is no longer counted. */
  let hasReported = false;

  async function readLastCounts(): Promise<OwnCounts> {
    const read = async (name: keyof OwnCounts) => Number(await storage.get(BADGE_KEYS[name]).catch(() => null)) || 0;
    const [messages, shoutAnswers, countedAt] = await Promise.all([
      read('messages'),
      read('shoutAnswers'),
      read('countedAt'),
    ]);
    if (get().unread === NO_COUNTS) patch({ unread: { messages, shoutAnswers } });
    return { messages, shoutAnswers, countedAt };
  }

  /** The feed does not know what was read in the messenger: only what it lists since the last own count is added. */
  async function countFeed() {
    const last = await lastCounts;
    if (!token || hasReported) return;
    const asked = { token, openNonce: get().openNonce, unread: get().unread };
    const { items } = await getFeed(token);
    if (hasReported || token !== asked.token || get().openNonce !== asked.openNonce) return;
    // A push has come meanwhile, and may be missing in this answer.
    if (get().unread !== asked.unread) return countFeed();
    const newOf = (event: string) =>
      items.filter(({ unread, eventType, createdAt }) => unread && eventType === event && createdAt > last.countedAt)
        .length;
    patch({
      unread: {
        messages: last.messages + newOf('messages.new_message'),
        shoutAnswers: last.shoutAnswers + newOf('shout.answer_received'),
      },
    });
  }

  /** Asks the back end nothing: a session that is renewed for it would lock the app while she writes. */
  function countPush({ event_type: event }: PushData) {
    if (!token || hasReported) return;
    const { messages, shoutAnswers } = get().unread;
    if (event === 'messages.new_message') patch({ unread: { messages: messages + 1, shoutAnswers } });
    if (event === 'shout.answer_received') patch({ unread: { messages, shoutAnswers: shoutAnswers + 1 } });
  }

  function change(changes: Partial<OverlayState>) {
    const { isWanted, isNeededByCall, callPhase } = { ...get(), ...changes };
    const visible = isWanted || isNeededByCall;
    patch({ ...changes, visible });
    const shown = callPhase === 'ringing' || callPhase === 'taken' ? callPhase : 'open';
    order.tell({ messenger: visible ? shown : 'closed' });
  }

  /** The user leaves the messenger; it stays mounted and keeps its place, and a call goes on. */
  const close = () => change({ isWanted: false, isNeededByCall: false });

  /** Only the last call's target is kept. Shout answers are all kept: they hold texts that the user has written. */
  function show(target: Partial<Target>) {
    // A call or a link may have been looked up while the session ended.
    if (!token) return;
    change({
      ...NO_TARGET,
      inboundThread: get().waitingThreads[0] ?? null,
      ...target,
      isWanted: true,
      hasOpened: true,
      openNonce: get().openNonce + 1,
    });
    inBackground(countFeed());
  }

  const setThreads = (waitingThreads: readonly InboundThread[]) =>
    patch({ waitingThreads, inboundThread: waitingThreads[0] ?? null });

  function reset() {
    hasReported = false;
    const isClosed = { isWanted: false, isNeededByCall: false, callPhase: 'none' } as const;
    change({ ...NO_TARGET, ...isClosed, waitingThreads: [], hasOpened: false, openNonce: 0, unread: NO_COUNTS });
  }

  return {
    get,
    subscribe,
    start() {
      lastCounts = readLastCounts();
      const stops = [
        order.onUncover(close),
        push.onReceived(countPush),
        onAppActive((isActive) => {
          if (isActive) inBackground(countFeed());
        }),
      ];
      return () => {
        for (const stop of stops) stop();
        // What was tapped before may still ask for it, while nothing draws it any more.
        token = null;
        order.tell({ messenger: 'closed' });
      };
    },
    setToken(next: string | null) {
      // They were those of the user who has left.
      if (token && !next) lastCounts = Promise.resolve({ ...NO_COUNTS, countedAt: 0 });
      token = next;
      if (next) inBackground(countFeed());
      else reset();
    },
    actions: {
      /** Shows the messenger at its start page, or starts the conversation of a Shout answer. */
      open(thread?: InboundThread) {
        if (thread && token) patch({ waitingThreads: [...get().waitingThreads, thread] });
        show({});
      },
      openConversation: (peerId: string) => show({ openConversationPeerId: peerId }),
      openWithShareCode: (code: string) => show({ inboundShareCode: code }),
      /** The messenger has taken the thread; the next one follows. */
      clearInboundThread: () => setThreads(get().waitingThreads.slice(1)),
      /** Those that the app had not sent when it ended come first. */
      restoreThreads: (threads: readonly InboundThread[]) => setThreads([...threads, ...get().waitingThreads]),
      clearOpenConversation: () => patch({ openConversationPeerId: null }),
      clearInboundShareCode: () => patch({ inboundShareCode: null }),
      /** Mounts the messenger out of sight, for a call that a push has announced. */
      startHidden() {
        if (token) patch({ hasOpened: true });
      },
      /** Shows the messenger as it stands, for a call. Once the call is over, what it covered is there again. */
      showCall() {
        if (!token) return;
        change({ isNeededByCall: true, hasOpened: true });
      },
      followCall(callPhase: CallPhase) {
        if (callPhase !== get().callPhase)
          change({ callPhase, ...(callPhase === 'none' && { isNeededByCall: false }) });
      },
      close,
      setAtRoot: (atRoot: boolean) => patch({ atRoot }),
      /** What the messenger itself counts. */
      reportBadgeCounts(messages: number, shoutAnswers: number) {
        if (!token) return;
        hasReported = true;
        patch({ unread: { messages, shoutAnswers } });
        const counts: OwnCounts = { messages, shoutAnswers, countedAt: backEndNow() };
        for (const name of ['messages', 'shoutAnswers', 'countedAt'] as const)
          inBackground(storage.set(BADGE_KEYS[name], String(counts[name])));
      },
    },
  };
}

export type MessengerOverlay = ReturnType<typeof createMessengerOverlay>;
