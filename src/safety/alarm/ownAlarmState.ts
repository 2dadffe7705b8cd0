import type { SentId } from '#/api/records';
import type { Alarm } from './client';
import { isLive, wasRaisedSince } from './rules';

/** What is known of the user's own alarm. An earlier alarm may still be up beside a raise: a colleague may be on her way. */
export interface OwnAlarm {
  /** An alarm that was meant to go out at this time. As far as the app knows, it has reached no one. */
  unconfirmedRaise: { at: number; checkinId?: SentId } | null;
  /** Raises whose answer is not there yet. */
  raises: number;
  /** The alarm that the back end has last named, for as long as it is live. */
  live: Alarm | null;
  /** The last one, if it has ended without an answer. */
  unanswered: Alarm | null;
  /** The alarm that the user has ended last. A reading that still has it as live was asked for before that. */
  endedId?: string;
}

export type OwnAlarmEvent =
  | { t: 'raiseBegins'; at: number; checkinId?: SentId }
  /** With or without an answer. */
  | { t: 'raiseEnds' }
  /** The back end has answered a raise with this alarm. */
  | { t: 'confirmed'; alarm: Alarm }
  /**
   * What the back end says of the alarm with this id or, without one, of the current alarm. `mayLag`: it may not know yet of
   * one that was raised just now, and still tell of the one before.
   */
  | { t: 'read'; alarm: Alarm | null; id?: string; mayLag: boolean }
  /** The user has ended this alarm or, without one, has read that hers did not go out. */
  | { t: 'closed'; alarm?: Alarm }
  | { t: 'signedOut' };

export const nothingKnown: OwnAlarm = { unconfirmedRaise: null, raises: 0, live: null, unanswered: null };

export function reduceOwnAlarm(state: OwnAlarm, event: OwnAlarmEvent): OwnAlarm {
  const { unconfirmedRaise, raises, live, endedId } = state;

  switch (event.t) {
    case 'raiseBegins': {
      const { at, checkinId } = event;
      // The first of several attempts counts: its alarm may have gone out although the answer got lost.
      return { ...state, raises: raises + 1, unconfirmedRaise: { at, checkinId, ...unconfirmedRaise } };
    }
    case 'raiseEnds':
      return { ...state, raises: raises - 1 };
    case 'confirmed':
      return { ...nothingKnown, raises, live: event.alarm };
    case 'read': {
      const { alarm, id, mayLag } = event;
      const isUp = alarm !== null && isLive(alarm) && alarm.id !== endedId;
      const isBehind = mayLag && live !== null && alarm?.id !== live.id;
      const isAboutLive = !id || id === live?.id;
      // One that has ended since had gone out, too.
      const hasGoneOut = alarm && unconfirmedRaise && wasRaisedSince(alarm, unconfirmedRaise.at);
      return {
        ...state,
        live: isBehind ? live : isUp ? alarm : isAboutLive ? null : live,
        unanswered: alarm?.state === 'timed_out' ? alarm : null,
        unconfirmedRaise: hasGoneOut ? null : unconfirmedRaise,
      };
    }
    case 'closed':
      // A raise that is under way may still fail.
      return { ...(raises > 0 ? state : nothingKnown), live: null, endedId: event.alarm?.id };
    case 'signedOut':
      return { ...nothingKnown, raises, endedId };
  }
}
