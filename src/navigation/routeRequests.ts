import { isSamePage, type RouteName, type StandingPage } from './pages';
import type { Destination } from './routeParams';

export type RouteRequest = Destination & RequestOptions;

/** `userId`: it opens for nobody else. */
type KeptRequest = RouteRequest & { userId?: string };

interface RequestOptions {
  /** The user has not asked for it: it opens underneath the messenger, and not while an alarm's page is in front. */
  canWait?: boolean;
  /** The user is in danger herself: it does not open over the page of her own alarm. */
  yieldsToOwnAlarm?: boolean;
  /** Shows what has come of something that the user did, and so opens without delay. */
  isOutcome?: boolean;
  /** The key of the page that this one takes the place of. */
  inPlaceOf?: string;
  /** May open without a session. */
  signedOut?: boolean;
  /** Stays asked for when the session ends, for the same user's next one; without a session, for whoever signs in. */
  outlivesSession?: boolean;
}

/** Which pages can be opened now: none behind the splash or a gate. */
export type Reach = 'nothing' | 'signedOut' | 'signedIn';

/** Requests wait this long, in case a gate is about to appear. */
const SETTLE_MS = 350;
/** A gate that depends on the back end's answer, such as the lock after a renewed session, may appear this late. */
const LATE_GATE_MS = 15000;

/** Pages that nothing else may cover, the most urgent last. Of pages that open together they lie on top. */
const URGENT: RouteName[] = ['Nudge', 'AlarmAlert', 'AlarmTruth', 'NineNineNine', 'AlarmCountdown'];
const urgencyOf = ({ route }: { route: RouteName }) => URGENT.indexOf(route);

/**
 * Pages that were asked for by something other than a screen: a push, a notification's button, an alarm just raised.
 * A request that cannot open yet is kept until it can; nothing that a person tapped to get help is dropped.
 * `open` answers false when a gate took the stack away at the last moment.
 */
export function createRouteRequests(open: (request: RouteRequest) => boolean) {
  let kept: readonly KeptRequest[] = [];
  /** The pages that have opened and not been left since. */
  let opened: { request: KeptRequest; at: number }[] = [];
  let inFront: StandingPage | undefined;
  let reach: Reach = 'nothing';
  let userId: string | undefined;
  let isHeldBack = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listeners = new Set<() => void>();

  const givesWay = (request: RouteRequest) =>
    (request.canWait || request.yieldsToOwnAlarm) && inFront && urgencyOf(inFront) > urgencyOf(request);

  const canOpen = (request: KeptRequest) =>
    !isHeldBack &&
    (reach === 'signedIn' || (reach === 'signedOut' && request.signedOut)) &&
    (request.userId === undefined || request.userId === userId) &&
    !givesWay(request);

  const forUser = (request: KeptRequest): KeptRequest =>
    request.outlivesSession && userId !== undefined ? { userId, ...request } : request;

  function keep(next: readonly KeptRequest[]) {
    kept = next;
    for (const listener of listeners) listener();
  }

  function settle() {
    clearTimeout(timer);
    timer = undefined;
    const next = kept.filter(canOpen);
    if (next.length > 0) timer = setTimeout(deliver, next.some(({ isOutcome }) => isOutcome) ? 0 : SETTLE_MS);
  }

  function deliver() {
    timer = undefined;
    const next = kept.filter(canOpen).sort((one, other) => urgencyOf(one) - urgencyOf(other));
    const done = new Set<KeptRequest>();
    for (const request of next) {
      if (!open(request)) continue;
      done.add(request);
      // The countdown is left out: it requests its page again by itself until it has raised the alarm.
      if (request.route !== 'AlarmCountdown') opened.push({ request, at: Date.now() });
    }
    keep(kept.filter((request) => !done.has(request)));
  }

  /** A gate has taken the stack away: pages that opened only moments before it open again afterwards. */
  function takeBack() {
    const cutShort = opened.filter(({ at }) => Date.now() - at < LATE_GATE_MS).map(({ request }) => request);
    const isAskedAgain = (request: RouteRequest) => kept.some((other) => isSamePage(other, request));
    keep([...cutShort.filter((request) => !isAskedAgain(request)), ...kept]);
    opened = [];
    inFront = undefined;
  }

  return {
    /** What waits to be opened. */
    getKept: () => kept,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    /**
     * Takes the place of an earlier request for the same page, which could only show one of the two. False when the page
     * has to wait until the user has passed a gate or left another page.
     */
    ask(request: RouteRequest): boolean {
      keep([...kept.filter((other) => !isSamePage(other, request)), forUser(request)]);
      settle();
      return reach !== 'nothing' && !givesWay(request);
    },
    /** Who is signed in. What was asked for while nobody was is hers from now on. */
    setUser(next: string | undefined) {
      userId = next;
      keep(kept.map(forUser));
      settle();
    },
    setReach(next: Reach) {
      if (next === reach) return;
      reach = next;
      if (next === 'nothing') takeBack();
      settle();
    },
    /** Tells which pages stand in the stack, the one in front last: the user has left every other one. */
    setStanding(pages: readonly StandingPage[]) {
      inFront = pages.at(-1);
      opened = opened.filter(({ request }) => pages.some((page) => isSamePage(page, request)));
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
      const outlives = ({ outlivesSession, signedOut }: RouteRequest) => outlivesSession || signedOut;
      keep(kept.filter(outlives));
      opened = opened.filter(({ request }) => outlives(request));
      settle();
    },
  };
}
