import type { CallMedia, CallMediaEvents } from '../callMedia.types';

type Wait = () => Promise<void>;

interface End {
  events?: CallMediaEvents;
  isClosed: boolean;
  remote?: string;
  hasCandidate: boolean;
  isConnected: boolean;
  isMuted: boolean;
}

/**
 * Legs whose steps take as long as `wait` says. Two of them connect once each has the other's description and one of
 * its candidates, as with real connections.
 */
export function createSimulatedMedia(wait: Wait) {
  const ends = new Map<string, End>();
  const open = () => [...ends.values()].filter(({ events, isClosed }) => events && !isClosed);

  function connect(own: End) {
    const other = own.remote === undefined ? undefined : ends.get(own.remote);
    const isLinked = other && ends.get(other.remote ?? '') === own;
    if (!isLinked || own.isClosed || other.isClosed || !own.hasCandidate || !other.hasCandidate) return;
    for (const end of [own, other]) {
      if (end.isConnected) continue;
      end.isConnected = true;
      end.events?.onConnected();
    }
  }

  return {
    /** How many microphones are in use. */
    openLegs: () => open().length,
    audibleLegs: () => open().filter(({ isMuted }) => !isMuted).length,

    /** The network is gone for longer than connections live. */
    loseConnections() {
      for (const { events, isConnected } of open()) if (isConnected) events?.onFailed();
    },

    createMedia(): CallMedia {
      const id = `leg ${ends.size}`;
      const end: End = { isClosed: false, hasCandidate: false, isConnected: false, isMuted: false };
      ends.set(id, end);
      const describe = (kind: 'offer' | 'answer') => {
        end.events?.onLocalDescription(id, kind);
        end.events?.onLocalIce({ candidate: `candidate ${id} typ relay`, sdpMid: '0', sdpMLineIndex: 0 });
        end.events?.onLocalIce({ candidate: `candidate ${id} typ host`, sdpMid: '0', sdpMLineIndex: 0 });
      };
      return {
        async start(_, events) {
          await wait();
          if (!end.isClosed) end.events = events;
        },
        async createOffer() {
          await wait();
          describe('offer');
        },
        async acceptOffer(sdp) {
          await wait();
          end.remote = sdp;
          describe('answer');
        },
        async applyAnswer(sdp) {
          if (end.remote !== undefined) throw new Error('there was an answer already');
          await wait();
          end.remote = sdp;
          connect(end);
        },
        async addRemoteIce({ candidate }) {
          if (end.remote === undefined) throw new Error('a candidate came before the description');
          if (!candidate.includes('typ relay')) throw new Error('an address was given away');
          await wait();
          end.hasCandidate = true;
          connect(end);
        },
        setMuted(on) {
          end.isMuted = on;
        },
        setSpeaker() {},
        close() {
          end.isClosed = true;
        },
      };
    },
  };
}
