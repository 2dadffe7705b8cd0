import { log } from '#/base/log';
import { type StandardConnection, wrapConnection } from './webrtc.common';
import type { AudioStream, PeerConnection, PeerConnectionEvents, PeerConnectionOptions } from './webrtc.types';

export function createPeerConnection(options: PeerConnectionOptions, events: PeerConnectionEvents): PeerConnection {
  const connection = new RTCPeerConnection(options as RTCConfiguration);
  const player = new Audio();
  connection.ontrack = ({ streams: [stream] }) => {
    player.srcObject = stream ?? null;
    // A page that was never touched may not play. What another stream or the end of the call breaks off has not failed.
    player.play().catch((error) => {
      if (error.name !== 'AbortError') log.warn('call', 'the sound cannot be played', error);
    });
  };
  const wrapped = wrapConnection(connection as unknown as StandardConnection, events);
  return {
    ...wrapped,
    close() {
      player.srcObject = null;
      wrapped.close();
    },
  };
}

export const captureMicrophone = (): Promise<AudioStream> => navigator.mediaDevices.getUserMedia({ audio: true });
