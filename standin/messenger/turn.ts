import { randomBytes } from 'node:crypto';
import { createSocket } from 'node:dgram';
import { networkInterfaces } from 'node:os';
import Turn, { type Allocation } from 'node-turn';

const LOCAL = '127.0.0.1';
const USERNAME = 'caller';

/**
 * TURN servers on this machine, for calls that keep addresses from the other side. They start with the first such call.
 * Firefox takes none at a local address, so there is another one at the machine's address in its network.
 */
export class TurnServer {
  private readonly servers: Turn[] = [];
  private known: Promise<object[]> | undefined;

  iceServers(): Promise<object[]> {
    this.known ??= Promise.all([LOCAL, ...outerAddress()].map((address) => this.start(address)));
    return this.known;
  }

  private async start(address: string) {
    const port = await freeUdpPort(address);
    const credential = randomBytes(16).toString('hex');
    const server = new Turn({
      listeningIps: [address],
      relayIps: [address],
      listeningPort: port,
      authMech: 'long-term',
      realm: 'kestrava',
      credentials: { [USERNAME]: credential },
    });
    // The package reads this limit and never sets it: without it an allocation ends when it is renewed.
    server.maxAllocateTimeout = 3600;
    // What a client gives back stays open otherwise, and keeps the process alive.
    server.on('refresh', ({ allocation }) => {
      if (!Object.values(server.allocations).includes(allocation)) end(allocation);
    });
    // WebRTC takes no unsigned answer, and ends the connection after 40 seconds without one.
    server.prependListener('channel_bind', (_, reply) => reply.addAttribute('message-integrity'));
    // Its own nonces keep the process alive for an hour each.
    const { authentification } = server;
    authentification.generateNonce = () => {
      const nonce = randomBytes(16).toString('hex');
      authentification.nonces[nonce] = { ttl: Number.POSITIVE_INFINITY };
      return nonce;
    };
    server.start();
    for (const socket of server.network.sockets) {
      socket.on('message', (data, { address, port }) => relayChannel(server, data, `${address}:${port}`));
    }
    this.servers.push(server);
    return { urls: `turn:${address}:${port}?transport=udp`, username: USERNAME, credential };
  }

  close() {
    for (const server of this.servers) {
      for (const allocation of Object.values(server.allocations)) end(allocation);
      server.stop();
    }
  }
}

/** The package drops what a client sends through a channel that it has bound. */
function relayChannel(server: Turn, data: Buffer, client: string) {
  if (data.length < 4 || data.readUInt8(0) >> 6 !== 1) return;
  const { channelBindings, sockets } =
    Object.values(server.allocations).find(({ transport: { dst } }) => `${dst.address}:${dst.port}` === client) ?? {};
  const peer = channelBindings?.[data.readUInt16BE(0)];
  if (peer) sockets?.[0]?.send(data.subarray(4, 4 + data.readUInt16BE(2)), peer.port, peer.address);
}

function end({ sockets, timer }: Allocation) {
  clearTimeout(timer);
  for (const socket of sockets) socket.close();
}

/** The machine's address in its network, if it is in one. */
function outerAddress(): string[] {
  const all = Object.values(networkInterfaces()).flatMap((each) => each ?? []);
  const outer = all.find(({ family, internal }) => family === 'IPv4' && !internal);
  return outer ? [outer.address] : [];
}

function freeUdpPort(address: string): Promise<number> {
  return new Promise((resolve, reject) => {
    const socket = createSocket('udp4');
    socket.once('error', reject);
    socket.bind(0, address, () => {
      const { port } = socket.address();
      socket.close(() => resolve(port));
    });
  });
}
