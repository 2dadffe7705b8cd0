import { isSamePage, pageFacts, type StandingPage } from './pages';
import { type Level, opensNow, type Thing } from './precedence';
import type { Destination } from './routeParams';

/** The messenger is no page of the stack, but waits for its turn like one. */
interface MessengerPage {
  route: 'Messages' | 'Call';
  params?: undefined;
  show(): void;
}

export type RouteRequest = (Destination | MessengerPage) & RequestOptions;

interface RequestOptions {
  /** The user has just tapped for it, or it answers what she did on the very page in front. */
  asked?: boolean;
  /** Shows what has come of something that the user did, and so opens without delay. */
  isOutcome?: boolean;
  /** The key of the page that this one takes the place of. */
  inPlaceOf?: string;
  /** May open without a session. */
  signedOut?: boolean;
  /** Stays asked for when the session ends, for the same user's next one; without a session, for whoever signs in. */
  outlivesSession?: boolean;
  /** It stood in the stack when a gate came, with this level. It is brought back once. */
  levelBefore?: Level;
}

/** Which pages can be opened now: none behind the splash or a gate. */
export type Reach = 'nothing' | 'signedOut' | 'signedIn';

/** A page as it stands in the stack, with the level that it has there. */
export interface WeighedPage extends StandingPage {
  level: Level;
}

interface Kept {
  request: RouteRequest;
  since: number;
  /** It opens for nobody else. */
  userId?: string;
}

/** Requests wait this long, in case a gate is about to appear. */
const SETTLE_MS = 350;
const MINUTE_MS = 60_000;
/** How long a page is worth opening after it was asked for, unless `pages.ts` says more. */
const USUAL_MINUTES = 2;

const isMessenger = (request: RouteRequest): request is MessengerPage & RequestOptions => 'show' in request;

export function levelOf(request: RouteRequest): Level {
  if (isMessenger(request)) return request.route === 'Call' ? 'call' : 'page';
  return request.levelBefore ?? pageFacts(request.route).level;
}

const thingOf = (request: RouteRequest): Thing => ({ level: levelOf(request), asked: request.asked });

const isSame = (one: RouteRequest, other: RouteRequest) =>
  isMessenger(one) || isMessenger(other) ? one.route === other.route : isSamePage(one, other);

function isWorthIt({ request, since }: Kept): boolean {
  if (request.outlivesSession || request.route === 'Call') return true;
  const minutes = (!isMessenger(request) && pageFacts(request.route).waits) || USUAL_MINUTES;
  return Date.now() - since < minutes * MINUTE_MS;
}

const WEIGHTS: Level[] = ['page', 'update', 'call', 'safety', 'lock'];

/** What opens first stands first: the weightiest, of equal ones what she has asked for, then what came first. */
function byWeight({ request: one }: Kept, { request: other }: Kept): number {
  const weight = WEIGHTS.indexOf(levelOf(other)) - WEIGHTS.indexOf(levelOf(one));
  return weight || Number(other.isOutcome ?? false) - Number(one.isOutcome ?? false) || askedFirst(one, other);
}
const askedFirst = (one: RouteRequest, other: RouteRequest) =>
  Number(other.asked ?? false) - Number(one.asked ?? false);

/**
 * Pages that were asked for by something other than a screen: a push, a notification's button, an alarm just raised. They
 * open one at a time, each when nothing in front keeps it back; until then they are kept for as long as they are worth it.
 * `open` answers false when a gate took the stack away at the last moment.
 */
export function createRouteRequests(open: (request: RouteRequest) => boolean, inFront: () => Thing) {
  let kept: readonly Kept[] = [];
  /** The pages that have opened and not been left since. */
  let opened: readonly Kept[] = [];
  let standing: readonly WeighedPage[] = [];
  let reach: Reach = 'nothing';
  let userId: string | undefined;
  let isHeldBack = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listeners = new Set<() => void>();

  const isInReach = ({ signedOut }: RouteRequest) => reach === 'signedIn' || (reach === 'signedOut' && signedOut);
  const isForUser = (page: Kept) => page.userId === undefined || page.userId === userId;
  const canOpen = (page: Kept) =>
    isInReach(page.request) && isForUser(page) && opensNow(thingOf(page.request), inFront(), isHeldBack);

  const forUser = (page: Kept): Kept =>
    page.request.outlivesSession && userId !== undefined ? { userId, ...page } : page;

  function keep(next: readonly Kept[]) {
    kept = next;
    for (const listener of listeners) listener();
  }

  function settle() {
    clearTimeout(timer);
    timer = undefined;
    if (!kept.every(isWorthIt)) keep(kept.filter(isWorthIt));
    const next = kept.filter(canOpen);
    if (next.length > 0) timer = setTimeout(deliver, next.some(({ request }) => request.isOutcome) ? 0 : SETTLE_MS);
  }

  function deliver() {
    const next = kept.filter(canOpen).filter(isWorthIt).sort(byWeight)[0];
    timer = undefined;
    if (!next || !open(next.request)) return;
    // The countdown is left out: it requests its page again by itself until it has raised the alarm.
    if (next.request.route !== 'AlarmCountdown') opened = [...opened, next];
    // What was tapped for before this page came up must not cover it.
    const rest = kept.filter((other) => other !== next);
    keep(rest.map((other) => ({ ...other, request: { ...other.request, asked: false } })));
    settle();
  }

  function drop(isOver: (request: RouteRequest) => boolean) {
    if (kept.some(({ request }) => isOver(request))) keep(kept.filter(({ request }) => !isOver(request)));
  }

  /**
   * A gate has taken the stack away. What came from outside, was not left and is still worth it opens again afterwards, and
   * so does the page of an alarm or an emergency card, whoever opened it.
   */
  function bringBack() {
    const before = [...standing].reverse().flatMap((page): Kept[] => {
      const fromOutside = opened.find(({ request }) => !isMessenger(request) && isSamePage(request, page));
      const returns = page.level === 'safety' && pageFacts(page.route).waits !== undefined;
      if (fromOutside?.request.levelBefore || !(returns || fromOutside)) return [];
      const { route, params } = page;
      const request = { ...fromOutside?.request, route, params, inPlaceOf: undefined } as RouteRequest;
      const since = returns ? Date.now() : (fromOutside?.since ?? 0);
      return [{ request: { ...request, asked: false, isOutcome: false, levelBefore: page.level }, since }];
    });
    const isAskedAgain = ({ request }: Kept) => kept.some((other) => isSame(other.request, request));
    opened = [];
    standing = [];
    keep([...before.filter((page) => !isAskedAgain(page)), ...kept].filter(isWorthIt));
  }

  return {
    /** What waits to be opened. */
    getKept: (): readonly RouteRequest[] => kept.map(({ request }) => request),
    /** The weightiest level that waits, of what can open with or without a session. */
    weightiest(hasSession: boolean): Level {
      const possible = kept.filter((page) => isWorthIt(page) && (hasSession || page.request.signedOut));
      return WEIGHTS[Math.max(0, ...possible.map(({ request }) => WEIGHTS.indexOf(levelOf(request))))] ?? 'page';
    },
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    /** Takes the place of an earlier request for the same page, which could only show one of the two. */
    ask(request: RouteRequest): void {
      // A call that is in sight needs nothing; kept, the request would bring it back over what she opens next.
      if (request.route === 'Call' && inFront().level === 'call') return;
      keep([...kept.filter((other) => !isSame(other.request, request)), forUser({ request, since: Date.now() })]);
      settle();
    },
    /** What these requests are for is over. */
    drop,
    /** Who is signed in. What was asked for while nobody was is hers from now on. */
    setUser(next: string | undefined) {
      userId = next;
      keep(kept.map(forUser));
      settle();
    },
    setReach(next: Reach) {
      if (next === reach) return;
      reach = next;
      if (next === 'nothing') bringBack();
      settle();
    },
    /** Tells which pages stand in the stack, the one in front last: the user has left every other one. */
    setStanding(pages: readonly WeighedPage[]) {
      standing = pages;
      if (inFront().level === 'call') drop(({ route }) => route === 'Call');
      const stands = ({ request }: Kept) => !isMessenger(request) && pages.some((page) => isSamePage(page, request));
      opened = opened.filter(stands);
      // A request may have waited for the user to leave the page in front.
      if (timer === undefined) settle();
    },
    /** While true nothing opens, and nothing is lost. */
    holdBack(next: boolean) {
      if (next === isHeldBack) return;
      isHeldBack = next;
      settle();
    },
    /** The session they were kept for is over. */
    forget() {
      const outlives = ({ request }: Kept) => request.outlivesSession || request.signedOut;
      keep(kept.filter(outlives));
      opened = opened.filter(outlives);
      settle();
    },
  };
}
