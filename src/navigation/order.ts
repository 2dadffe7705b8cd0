import { createStore } from '#/base/store';
import { holds } from './holds';
import { pageFacts, type RouteName, type StandingPage } from './pages';
import { navigationRef } from './root';
import { onRouteChange } from './routeChanges';

/** How much what is in front weighs. What comes opens over it if it counts at least as much (`COMES`); else it waits. */
export const FRONT = {
  page: 0,
  /** A colleague's alarm, a nudge, a check-in, a taken call; Messages and the page on which a PIN is set. */
  safety: 1,
  /** The user's own alarm, up or about to be raised; an emergency card; a call that rings. */
  urgent: 2,
  /** A hold, a countdown, a raise without its answer; any gate. */
  closed: 4,
};

/** How much what comes counts. */
export const COMES = {
  byItself: 0,
  /** A colleague's alarm, or a nudge. */
  alarm: 1,
  /** What the user has tapped for, and a call that rings. */
  asked: 2,
  /** What has become of the user's own alarm. */
  outcome: 3,
};

interface Facts {
  /** A gate stands in the stack's place, or the stack is not there yet. */
  gate: boolean;
  messenger: 'closed' | 'open' | 'ringing' | 'taken';
  /** The page on which a PIN is set lies over the stack. */
  pin: boolean;
  /** The user's own alarm is up, or was meant to go out. */
  ownAlarm: boolean;
  /** The page on top of the stack. */
  page?: StandingPage;
  isHoldUnderWay: boolean;
}

const MESSENGER = { closed: 'page', open: 'page', ringing: 'urgent', taken: 'safety' } as const;

function weightOf({ route, params }: StandingPage, hasOwnAlarm: boolean) {
  // An alarm that is over keeps nothing back.
  if (route === 'AlarmTruth' && !hasOwnAlarm) return 'page';
  // The crisis card is part of the handbook's page.
  if (route === 'TheCode' && (params as { crisis?: string } | undefined)?.crisis !== undefined) return 'urgent';
  return pageFacts(route).weight ?? 'page';
}

export function orderOf({ gate, messenger, pin, ownAlarm, page, isHoldUnderWay }: Facts) {
  const layer = messenger === 'closed' ? (pin ? 'pin' : 'stack') : 'messenger';
  const inSight = layer === 'stack' && page ? weightOf(page, ownAlarm) : MESSENGER[messenger];
  // What comes by itself closes neither Messages nor the page on which a PIN is set: it waits.
  const weight = layer !== 'stack' && inSight === 'page' ? 'safety' : inSight;
  const front: keyof typeof FRONT = gate || isHoldUnderWay ? 'closed' : weight;
  return {
    /** What lies on top, or would without the gate. */
    layer,
    /** How much that weighs. */
    inSight,
    /** What opens over it has to count at least this much: "closed" during a hold and behind a gate. */
    front,
    gate,
  };
}

const facts = createStore<Omit<Facts, 'page' | 'isHoldUnderWay'>>({
  gate: true,
  messenger: 'closed',
  pin: false,
  ownAlarm: false,
});
const moves = createStore(0);
const hasMoved = () => moves.set(moves.get() + 1);
onRouteChange(hasMoved);

const closers = new Set<() => void>();

const topOfStack = () => (navigationRef.isReady() ? navigationRef.current?.getCurrentRoute() : undefined);

/** What is in front, and what may open over it. */
export const order = {
  get() {
    const top = topOfStack();
    const page = top && { route: top.name as RouteName, params: top.params };
    return orderOf({ ...facts.get(), page, isHoldUnderWay: holds.isUnderWay() });
  },
  /** The page of the stack that is in sight. */
  page: () => (order.get().layer === 'stack' ? topOfStack() : undefined),
  subscribe(listener: () => void) {
    const stops = [facts, holds, moves].map(({ subscribe }) => subscribe(listener));
    return () => {
      for (const stop of stops) stop();
    };
  },
  tell(changes: Partial<Omit<Facts, 'page' | 'isHoldUnderWay'>>) {
    const now: Partial<Facts> = facts.get();
    if (Object.entries(changes).some(([name, fact]) => now[name as keyof Facts] !== fact)) facts.patch(changes);
  },
  /** A page has been opened just now. The stack itself tells of that only after it was drawn. */
  hasMoved,
  /** A page of the stack has to be seen: the messenger and the page on which a PIN is set close. */
  uncoverStack() {
    order.tell({ messenger: 'closed', pin: false });
    for (const close of closers) close();
  },
  /** For what lies over the stack: to be told when it has to close. */
  onUncover(close: () => void) {
    closers.add(close);
    return () => {
      closers.delete(close);
    };
  },
};
