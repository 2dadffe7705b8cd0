declare module 'node-turn' {
  import type { Socket } from 'node:dgram';

  export interface Allocation {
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
    on(method: 'refresh', listener: (message: { allocation: Allocation }) => void): void;
    start(): void;
    stop(): void;
  }
}
