import { mediaDevices, RTCPeerConnection } from 'react-native-webrtc';
import { type StandardConnection, wrapConnection } from './webrtc.common';
import type { AudioStream, PeerConnection, PeerConnectionEvents, PeerConnectionOptions } from './webrtc.types';

/** Otherwise a call breaks when somebody leaves the house, and with it the reach of its network. */
const FOLLOWS_NETWORK = { continualGatheringPolicy: 'gather_continually' };

/** The phone plays by itself what arrives. */
export const createPeerConnection = (options: PeerConnectionOptions, events: PeerConnectionEvents): PeerConnection =>
  wrapConnection(new RTCPeerConnection({ ...options, ...FOLLOWS_NETWORK }) as unknown as StandardConnection, events);

/** Asks for the permission where that is needed; fails without it. */
export const captureMicrophone = (): Promise<AudioStream> => mediaDevices.getUserMedia({ audio: true, video: false });
