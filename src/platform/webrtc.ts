import { mediaDevices, RTCPeerConnection } from 'react-native-webrtc';
import { type StandardConnection, wrapConnection } from './webrtc.common';
import type { AudioStream, PeerConnection, PeerConnectionEvents, PeerConnectionOptions } from './webrtc.types';

/** The phone plays by itself what arrives. */
export const createPeerConnection = (options: PeerConnectionOptions, events: PeerConnectionEvents): PeerConnection =>
  wrapConnection(new RTCPeerConnection(options) as unknown as StandardConnection, events);

/** Asks for the permission where that is needed; fails without it. */
export const captureMicrophone = (): Promise<AudioStream> => mediaDevices.getUserMedia({ audio: true, video: false });
