import { pageId, type RouteName } from './pages';
import type { Destination } from './routeParams';

export type RouteRequest = Destination & RequestOptions;

interface RequestOptions {
  /** Waits underneath a messenger that is in front; any other request brings its page to light. */
  staysUnderMessenger?: boolean;
  /** The page stands already. It has to be opened only if a gate takes it away before anybody could see it. */
  isOpen?: boolean;
  /** May open without a session. */
  signedOut?: boolean;
  /** Stays asked for when the session ends, for the next one. */
  outlivesSession?: boolean;
}

/** A page as it stands in the stack. */
export interface StandingPage {
  route: RouteName;
  params?: object;
}

const isSamePage = (one: StandingPage, other: StandingPage) =>
  one.route === other.route && pageId(one.route, one.params) === pageId(other.route, other.params);

/** Which pages can be opened now: none behind the splash or a gate. */
export type Reach = 'nothing' | 'signedOut' | 'signedIn';

/** A gate that is about to come up shows itself within this time. */
const SETTLE_MS = 350;
/** One that hangs on an answer of the back end, as the lock does after a renewed session, may take as long as that. */
const LATE_GATE_MS = 15000;

/**
 * Pages that were asked for by something other than a screen: a push, a notification's button, an alarm just raised.
 * A request that cannot open yet is kept until it can; nothing that a person tapped to get help is dropped.
 * `open` answers false when a gate took the stack away at the last moment.
 */
export function createRouteRequests(open: (request: RouteRequest) => boolean) {
  let kept: RouteRequest[] = [];
  /** The pages that have opened and not been left since. */
  let opened: { request: RouteRequest; at: number }[] = [];
  let reach: Reach = 'nothing';
  let isHeldBack = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const canOpen = (request: RouteRequest) =>
    !isHeldBack && (reach === 'signedIn' || (reach === 'signedOut' && request.signedOut));

  function settle() {
    clearTimeout(timer);
    if (kept.some(canOpen)) timer = setTimeout(deliver, SETTLE_MS);
  }

  function deliver() {
    kept = kept.filter((request) => {
      if (!canOpen(request) || !open(request)) return true;
      // The countdown raises an alarm by itself, and so asks for itself where it has not done that yet.
      if (request.route !== 'AlarmCountdown') opened.push({ request, at: Date.now() });
      return false;
    });
  }

  /** A gate has taken the stack away: what it hides too soon to have been of use opens again after it. */
  function takeBack() {
    const cutShort = opened.filter(({ at }) => Date.now() - at < LATE_GATE_MS).map(({ request }) => request);
    const isAskedAgain = (request: RouteRequest) => kept.some((other) => isSamePage(other, request));
    kept = [...cutShort.filter((request) => !isAskedAgain(request)), ...kept];
    kept = kept.map((request) => ({ ...request, isOpen: false }));
    opened = [];
  }

  return {
    /** Takes the place of an earlier request for the same page, which could only show one of the two. */
    ask(request: RouteRequest) {
      kept = [...kept.filter((other) => !isSamePage(other, request)), request];
      settle();
    },
    setReach(next: Reach) {
      if (next === reach) return;
      reach = next;
      if (next === 'nothing') takeBack();
      settle();
    },
    /** Tells which pages stand in the stack: the user has left every other one. */
    setStanding(pages: readonly StandingPage[]) {
      opened = opened.filter(({ request }) => pages.some((page) => isSamePage(page, request)));
    },
    /** While true nothing opens, and nothing is lost. */
    holdBack(next: boolean) {
      isHeldBack = next;
      settle();
    },
    /** The session they were kept for is over. */
    forget() {
      const outlives = ({ outlivesSession, signedOut }: RouteRequest) => outlivesSession || signedOut;
      kept = kept.filter(outlives);
      opened = opened.filter(({ request }) => outlives(request));
      settle();
    },
  };
}
