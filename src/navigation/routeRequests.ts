import { COMES, FRONT } from './order';
import { isSamePage, pageFacts } from './pages';
import type { Destination } from './routeParams';

/** The messenger is no page of the stack, but waits for its turn like one. */
interface MessengerPage {
  route: 'Messages' | 'Call';
  params?: undefined;
  show(): void;
}

export type RouteRequest = (Destination | MessengerPage) & {
  /** The user has tapped for it. */
  asked?: boolean;
  /** Shows what has come of something that the user did, and so opens without delay. */
  isOutcome?: boolean;
  /** The key of the page that this one takes the place of. */
  inPlaceOf?: string;
};

interface Kept {
  request: RouteRequest;
  since: number;
  /** It opens for nobody else. Missing while nobody is signed in: then it is for the next user. */
  userId?: string;
}

/** Requests wait this long, in case a gate is about to appear. */
const SETTLE_MS = 350;

const weightOf = (request: RouteRequest) => {
  if ('show' in request) return request.route === 'Call' ? 'urgent' : undefined;
  return pageFacts(request.route).weight;
};

function countOf(request: RouteRequest): number {
  if (request.isOutcome) return COMES.outcome;
  if (request.asked || weightOf(request) === 'urgent') return COMES.asked;
  return request.route === 'AlarmAlert' || request.route === 'Nudge' ? COMES.alarm : COMES.byItself;
}

const unasked = (page: Kept): Kept => ({ ...page, request: { ...page.request, asked: false } });

const isSame = (one: RouteRequest, other: RouteRequest) =>
  'show' in one || 'show' in other ? one.route === other.route : isSamePage(one, other);

/**
 * Pages that were asked for by something other than a screen: a push, a notification's button, an alarm just raised. They
 * open one at a time, each when nothing in front keeps it back, however long that takes. `open` answers false when there
 * is no stack.
 */
export function createRouteRequests(
  open: (request: RouteRequest, since: number) => boolean,
  inFront: () => keyof typeof FRONT,
) {
  let kept: readonly Kept[] = [];
  let userId: string | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listeners = new Set<() => void>();

  const isInReach = ({ request, userId: owner }: Kept) =>
    userId === undefined ? !('show' in request) && weightOf(request) === 'urgent' : owner === userId;

  /** A tap lets a page open over a colleague's alarm. Where both still wait, the alarm opens first all the same. */
  const findNext = () =>
    kept
      .filter((page) => isInReach(page) && countOf(page.request) >= FRONT[inFront()])
      .sort((one, other) => countOf(unasked(other).request) - countOf(unasked(one).request))[0];

  function keep(next: readonly Kept[]) {
    kept = next;
    for (const listener of listeners) listener();
  }

  function settle() {
    clearTimeout(timer);
    const next = findNext();
    timer = next && setTimeout(deliver, next.request.isOutcome ? 0 : SETTLE_MS);
  }

  function deliver() {
    timer = undefined;
    const next = findNext();
    if (!next || !open(next.request, next.since)) return;
    keep(kept.filter((other) => other !== next).map(unasked));
    settle();
  }

  return {
    /** What waits to be opened. */
    getKept: (): readonly RouteRequest[] => kept.map(({ request }) => request),
    /** An alarm, a check-in, an emergency card or a call waits to be opened. */
    needApp: (): boolean => kept.some((page) => isInReach(page) && weightOf(page.request) !== undefined),
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    /**
     * Takes the place of an earlier request for the same page, which could only show one of the two. If the user has tapped
     * for the earlier one, that still counts.
     */
    ask(request: RouteRequest): void {
      const before = kept.find((other) => isSame(other.request, request));
      const asked = request.asked || before?.request.asked;
      const others = kept.filter((other) => other !== before);
      keep([...others, { request: { ...request, asked }, since: Date.now(), userId }]);
      settle();
    },
    /** What these requests are for is over. */
    drop(isOver: (request: RouteRequest) => boolean): void {
      if (kept.some(({ request }) => isOver(request))) keep(kept.filter(({ request }) => !isOver(request)));
    },
    /** Who is signed in. What was asked for while nobody was is hers from now on. */
    setUser(next: string | undefined): void {
      userId = next;
      keep(kept.map((page) => ({ ...page, userId: page.userId ?? next })));
      settle();
    },
    /** Something else is in front. */
    look(): void {
      if (timer === undefined) settle();
    },
  };
}
