import { callSession } from '#/platform/callSession';
import { startCounting } from '#/platform/elapsed';
import { createPeerConnection } from '#/platform/webrtc';
import type { AudioStream, PeerConnection } from '#/platform/webrtc.types';
import type { CallMedia, CallMediaEvents } from './callMedia.types';
import { acquireMicrophone, releaseMicrophone } from './microphone';

/** How long a connection that was lost may take to come back. */
const RECOVERY_WINDOW_MS = 8000;

/** One peer connection with this phone's microphone. */
export function createCallMedia(): CallMedia {
  let connection: PeerConnection | undefined;
  let events: CallMediaEvents | undefined;
  let stream: AudioStream | undefined;
  let recovery: ReturnType<typeof setTimeout> | undefined;
  let sinceLoss = startCounting();
  let hasRestarted = false;

  function fail() {
    clearTimeout(recovery);
    recovery = undefined;
    events?.onFailed();
  }

  function recoverOrFail() {
    clearTimeout(recovery);
    sinceLoss = startCounting();
    recovery = setTimeout(fail, RECOVERY_WINDOW_MS);
  }

  function onConnectionState(state: string) {
    if (state === 'connected' || state === 'completed') {
      hasRestarted = false;
      clearTimeout(recovery);
      recovery = undefined;
      events?.onConnected();
    } else if (state === 'failed') {
      // In the background the timer stands still.
      const isOverdue = recovery !== undefined && sinceLoss() >= RECOVERY_WINDOW_MS;
      if (hasRestarted || isOverdue) return fail();
      hasRestarted = true;
      connection?.restartIce();
      recoverOrFail();
    } else if (state === 'disconnected' && recovery === undefined) {
      recoverOrFail();
    }
  }

  function close() {
    clearTimeout(recovery);
    recovery = undefined;
    if (stream) releaseMicrophone();
    connection?.close();
    connection = stream = events = undefined;
  }

  return {
    async start({ policy, ice }, given) {
      close();
      events = given;
      hasRestarted = false;
      const own = createPeerConnection(
        { iceServers: ice.iceServers, iceTransportPolicy: policy },
        {
          onCandidate: (candidate) => connection === own && events?.onLocalIce(candidate),
          onState: (state) => connection === own && onConnectionState(state),
        },
      );
      connection = own;
      const captured = await acquireMicrophone();
      // The leg was closed while the microphone was asked for.
      if (connection !== own) return releaseMicrophone();
      stream = captured;
      own.addStream(captured);
    },

    async createOffer() {
      const own = connection;
      if (!own) return;
      const sdp = await own.createOffer();
      if (connection === own) events?.onLocalDescription(sdp, 'offer');
    },

    async acceptOffer(offer) {
      const own = connection;
      if (!own) return;
      const sdp = await own.answer(offer);
      if (connection === own) events?.onLocalDescription(sdp, 'answer');
    },

    async applyAnswer(sdp) {
      await connection?.applyAnswer(sdp);
    },

    async addRemoteIce(candidate) {
      if (candidate.candidate) await connection?.addCandidate(candidate);
    },

    setMuted(muted) {
      for (const track of stream?.getTracks() ?? []) track.enabled = !muted;
    },

    setSpeaker: (on) => callSession.setLoudspeaker?.(on),

    close,
  };
}
