/** One candidate of a connection. An empty text says that there are no more. */
export interface CandidateRecord {
  candidate: string;
  sdpMid: string | null;
  sdpMLineIndex: number | null;
}

export interface CallMediaOptions {
  role: 'caller' | 'callee';
  /** With "relay" the peer does not learn this phone's address. */
  policy: 'relay' | 'all';
  ice: { iceServers: object[] };
}

export interface CallMediaEvents {
  onLocalIce(candidate: CandidateRecord): void;
  onLocalDescription(sdp: string, kind: 'offer' | 'answer'): void;
  /** May be called several times. */
  onConnected(): void;
  onFailed(): void;
}

/** The audio connection to one other phone. */
export interface CallMedia {
  /** Fails when there is no connection or no microphone to be had. */
  start(options: CallMediaOptions, events: CallMediaEvents): Promise<void>;
  createOffer(): Promise<void>;
  acceptOffer(sdp: string): Promise<void>;
  applyAnswer(sdp: string): Promise<void>;
  addRemoteIce(candidate: CandidateRecord): Promise<void>;
  setMuted(muted: boolean): void;
  setSpeaker(on: boolean): void;
  close(): void;
}
