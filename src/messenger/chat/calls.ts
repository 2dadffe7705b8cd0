import type { CallSignal, GroupCallSignal } from '../core/envelope';
import type { EngineContext } from './engineContext';
import type { CallLogEntry } from './records';

/** Where received signals of calls go. Offers come from accepted people only. */
export interface CallSignals {
  onSignal(peer: string, signal: CallSignal): void;
  onGroupSignal(peer: string, signal: GroupCallSignal): void;
}

export type Calls = ReturnType<typeof createCalls>;

/** Joins the call engines to the chats. */
export function createCalls({ store, seams }: EngineContext) {
  const { messages, callForceRelay } = store;
  const signals: CallSignals = { onSignal() {}, onGroupSignal() {} };

  return {
    signals,
    /** Ends every call, before a wipe. */
    end() {},

    reads: {
      get callsAvailable() {
        return seams().createCallMedia !== undefined;
      },
      get callForceRelay() {
        return callForceRelay.get();
      },
      callLog: (): CallLogEntry[] =>
        messages
          .ids()
          .flatMap((peerId) =>
            messages
              .rows(peerId)
              .flatMap(({ id, ts, call }) => (call ? [{ id: id.replace(/^call-/, ''), peerId, ts, ...call }] : [])),
          )
          .sort((a, b) => b.ts - a.ts),
    },

    actions: {
      setCallForceRelay: (on: boolean) => store.setSetting('callForceRelay', on),
    },
  };
}
