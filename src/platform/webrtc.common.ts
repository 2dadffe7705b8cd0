import type { AudioStream, AudioTrack, IceCandidate, PeerConnection, PeerConnectionEvents } from './webrtc.types';

interface Description {
  type: 'offer' | 'answer';
  sdp?: string;
}

/** As much of the standard's own interface as calls use. The phone's library has the same one. */
export interface StandardConnection {
  onicecandidate: ((event: { candidate: Partial<IceCandidate> | null }) => void) | null;
  oniceconnectionstatechange: (() => void) | null;
  iceConnectionState: string;
  addTrack(track: AudioTrack, stream: AudioStream): unknown;
  createOffer(): Promise<Description>;
  createAnswer(): Promise<Description>;
  setLocalDescription(description: Description): Promise<void>;
  setRemoteDescription(description: Description): Promise<void>;
  addIceCandidate(candidate: IceCandidate): Promise<void>;
  restartIce?(): void;
  close(): void;
}

export function wrapConnection(connection: StandardConnection, events: PeerConnectionEvents): PeerConnection {
  connection.onicecandidate = ({ candidate }) => {
    const { candidate: line = '', sdpMid = null, sdpMLineIndex = null } = candidate ?? {};
    events.onCandidate({ candidate: line, sdpMid, sdpMLineIndex });
  };
  connection.oniceconnectionstatechange = () => events.onState(connection.iceConnectionState);

  async function describe(description: Description) {
    await connection.setLocalDescription(description);
    return description.sdp ?? '';
  }

  return {
    addStream(stream) {
      for (const track of stream.getTracks()) connection.addTrack(track, stream);
    },
    createOffer: async () => describe(await connection.createOffer()),
    async answer(offer) {
      await connection.setRemoteDescription({ type: 'offer', sdp: offer });
      return describe(await connection.createAnswer());
    },
    applyAnswer: (sdp) => connection.setRemoteDescription({ type: 'answer', sdp }),
    addCandidate: (candidate) => connection.addIceCandidate(candidate),
    restartIce: () => connection.restartIce?.(),
    close: () => connection.close(),
  };
}
