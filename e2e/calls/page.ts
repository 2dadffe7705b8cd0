import { createCallMedia } from '#/messenger/calls/callMedia';
import { type ChatEngine, openChatEngine } from '#/messenger/chat/engine';
import { records } from '#/messenger/core/recordStore';
import { createRest } from '#/messenger/core/rest';
import { createMessengerAuth } from '#/messenger/core/session';

// Runs in a browser window: the chat engine with real sound and no screens.

declare global {
  interface Window {
    enter(url: string, token: string): Promise<string>;
    engine: ChatEngine;
    connections: RTCPeerConnection[];
    /** How much sound has arrived through each connection that is open. */
    heard(): Promise<number[]>;
  }
}

window.enter = async (url, token) => {
  const rest = createRest(url);
  const auth = createMessengerAuth({ rest, records, url });
  await auth.start(token);
  window.engine = await openChatEngine({ auth, rest, records, seams: () => ({ createCallMedia }) });
  return window.engine.me;
};

window.connections = [];
const Connection = window.RTCPeerConnection;
window.RTCPeerConnection = class extends Connection {
  constructor(options?: RTCConfiguration) {
    super(options);
    window.connections.push(this);
  }
};

window.heard = async () => {
  const open = window.connections.filter(({ signalingState }) => signalingState !== 'closed');
  const reports = await Promise.all(open.map((connection) => connection.getStats()));
  return reports.map((report) =>
    [...report.values()].reduce(
      (sum, { type, totalAudioEnergy = 0 }) => sum + (type === 'inbound-rtp' ? totalAudioEnergy : 0),
      0,
    ),
  );
};
