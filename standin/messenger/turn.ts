import { randomBytes } from 'node:crypto';
import { createSocket } from 'node:dgram';
import Turn from 'node-turn';

const ADDRESS = '127.0.0.1';
const USERNAME = 'caller';

/** A TURN server on this machine, for calls that keep addresses from the other side. It starts with the first of them. */
export class TurnServer {
  #server: Turn | undefined;
  #iceServers: Promise<object[]> | undefined;

  iceServers(): Promise<object[]> {
    this.#iceServers ??= this.#start();
    return this.#iceServers;
  }

  async #start() {
    const port = await freeUdpPort();
    const credential = randomBytes(16).toString('hex');
    this.#server = new Turn({
      listeningIps: [ADDRESS],
      relayIps: [ADDRESS],
      listeningPort: port,
      authMech: 'long-term',
      realm: 'kestrava',
      credentials: { [USERNAME]: credential },
    });
    this.#server.start();
    return [{ urls: `turn:${ADDRESS}:${port}?transport=udp`, username: USERNAME, credential }];
  }

  close() {
    // The server itself leaves open what it relays.
    for (const { sockets, timer } of Object.values(this.#server?.allocations ?? {})) {
      clearTimeout(timer);
      for (const socket of sockets) socket.close();
    }
    this.#server?.stop();
  }
}

function freeUdpPort(): Promise<number> {
  return new Promise((resolve, reject) => {
    const socket = createSocket('udp4');
    socket.once('error', reject);
    socket.bind(0, ADDRESS, () => {
      const { port } = socket.address();
      socket.close(() => resolve(port));
    });
  });
}
