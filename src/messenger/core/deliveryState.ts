/** Where a message stands between this phone and the relay, which confirms nothing by itself. */
export interface DeliveryState {
  phase: /** It is being encrypted; nothing of it has left. */
    | 'begun'
    /** What the relay does not have waits for a connection. */
    | 'waiting'
    /** It has left, and the relay was not heard since. */
    | 'underWay'
    /** It left through an earlier connection. Unless the end of that one still confirms it, it is sent again. */
    | 'doubtful'
    /** It has to be sent again. */
    | 'lost'
    /** The relay has all of it. */
    | 'arrived';
  /** Frames that wait for a connection. */
  waiting: number;
  /** When the first and the last of those frames left that may not have arrived. */
  left?: { from: number; until: number };
}

export type DeliveryEvent =
  /** Its frames are about to be sent, for the first time or again. */
  | { t: 'begin' }
  /** A frame left at once, or waits for a connection. */
  | { t: 'left'; at: number }
  | { t: 'queued' }
  /** A frame that waited has left, or had to make room for newer ones. */
  | { t: 'released'; at: number }
  | { t: 'dropped' }
  /** The relay has everything that left between these two times. */
  | { t: 'taken'; from: number; until: number }
  | { t: 'reconnected' }
  /** The sending broke off, or reached nobody. */
  | { t: 'failed' };

export const begun: DeliveryState = { phase: 'begun', waiting: 0 };

export const isToRepeat = ({ phase }: DeliveryState) => phase === 'doubtful' || phase === 'lost';

export function reduceDelivery(state: DeliveryState, event: DeliveryEvent): DeliveryState {
  const { phase, waiting, left } = state;
  const isPending = phase === 'begun' || phase === 'waiting';
  const leave = (at: number, stillWaiting: number): DeliveryState => ({
    phase: isPending ? 'underWay' : phase,
    waiting: stillWaiting,
    left: { from: left?.from ?? at, until: at },
  });

  switch (event.t) {
    case 'begin':
      return { phase: 'begun', waiting };
    case 'left':
      return leave(event.at, waiting);
    case 'released':
      return leave(event.at, waiting - 1);
    case 'queued':
      return { ...state, phase: isPending ? 'waiting' : phase, waiting: waiting + 1 };
    case 'dropped':
      return { phase: 'lost', waiting: waiting - 1 };
    case 'failed':
      return phase === 'doubtful' ? state : { phase: 'lost', waiting };
    case 'reconnected':
      return phase === 'underWay' ? { ...state, phase: 'doubtful' } : state;
    case 'taken': {
      if (!left || phase === 'lost' || left.from < event.from || left.from > event.until) return state;
      if (left.until > event.until) return { ...state, left: { ...left, from: event.until } };
      return { phase: waiting > 0 ? 'waiting' : 'arrived', waiting };
    }
  }
}
