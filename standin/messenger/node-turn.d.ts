declare module 'node-turn' {
  import type { Socket } from 'node:dgram';

  interface Address {
    address: string;
    port: number;
  }

  export interface Allocation {
    /** `dst` is the client. */
    transport: { dst: Address };
    /** Peers, by the number of their channel. */
    channelBindings: Record<number, Address>;
    sockets: Socket[];
    timer: NodeJS.Timeout;
  }

  /** As much of the package as is used here. */
  export default class Turn {
    constructor(options: {
      listeningIps: string[];
      relayIps: string[];
      listeningPort: number;
      authMech: 'long-term';
      realm: string;
      credentials: Record<string, string>;
    });
    allocations: Record<string, Allocation>;
    maxAllocateTimeout: number;
    authentification: { nonces: Record<string, { ttl: number }>; generateNonce(): string };
    network: { sockets: Socket[] };
    prependListener(
      method: 'channel_bind',
      listener: (message: unknown, reply: { addAttribute(name: string): void }) => void,
    ): void;
    on(method: 'refresh', listener: (message: { allocation: Allocation }) => void): void;
    start(): void;
    stop(): void;
  }
}
