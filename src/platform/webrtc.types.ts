export interface AudioTrack {
  enabled: boolean;
  stop(): void;
}

export interface AudioStream {
  getTracks(): AudioTrack[];
  /** A phone keeps what it has captured for as long as nobody releases it. A browser does that by itself. */
  release?(): void;
}

export interface IceCandidate {
  /** Empty when there are no more. */
  candidate: string;
  sdpMid: string | null;
  sdpMLineIndex: number | null;
}

export interface PeerConnectionOptions {
  iceServers: object[];
  /** With "relay" only the addresses of relay servers are used and told. */
  iceTransportPolicy: 'relay' | 'all';
}

export interface PeerConnectionEvents {
  onCandidate(candidate: IceCandidate): void;
  /** The state of the connection as WebRTC names it. */
  onState(state: string): void;
}

/** Sound to and from one other phone. What arrives is played. */
export interface PeerConnection {
  addStream(stream: AudioStream): void;
  /** Gives the description to send to the other side. */
  createOffer(): Promise<string>;
  /** The same for the side that was given an offer. */
  answer(offer: string): Promise<string>;
  applyAnswer(sdp: string): Promise<void>;
  addCandidate(candidate: IceCandidate): Promise<void>;
  restartIce(): void;
  close(): void;
}
