/** Where a message stands between this phone and the relay, which confirms nothing by itself. */
export interface DeliveryState {
  phase: /** Its time to leave has not come, or it is being encrypted. */
    | 'begun'
    /** It has left, and the relay was not heard since. */
    | 'underWay'
    /** It left through an earlier connection. Unless the end of that one still confirms it, it is sent again. */
    | 'doubtful'
    /** It has to be sent, for the first time or again. */
    | 'lost'
    /** The relay has all of it. */
    | 'arrived';
  /** When the first and the last of its frames left that may not have arrived. */
  left?: { from: number; until: number };
}

export type DeliveryEvent =
  /** Its frames are about to be sent, for the first time or again. */
  | { t: 'begin' }
  /** A frame left. */
  | { t: 'left'; at: number }
  /** The relay has everything that left between these two times. */
  | { t: 'taken'; from: number; until: number }
  | { t: 'reconnected' }
  /** There was no connection, the sending broke off, or it reached nobody. */
  | { t: 'failed' };

export const begun: DeliveryState = { phase: 'begun' };

export const isToRepeat = ({ phase }: DeliveryState) => phase === 'doubtful' || phase === 'lost';

export function reduceDelivery(state: DeliveryState, event: DeliveryEvent): DeliveryState {
  const { phase, left } = state;

  switch (event.t) {
    case 'begin':
      return begun;
    case 'left':
      return {
        phase: phase === 'begun' ? 'underWay' : phase,
        left: { from: left?.from ?? event.at, until: event.at },
      };
    case 'failed':
      return phase === 'doubtful' ? state : { phase: 'lost' };
    case 'reconnected':
      return phase === 'underWay' ? { ...state, phase: 'doubtful' } : state;
    case 'taken': {
      if (!left || phase === 'lost' || left.from < event.from || left.from > event.until) return state;
      return left.until > event.until ? { ...state, left: { ...left, from: event.until } } : { phase: 'arrived' };
    }
  }
}
