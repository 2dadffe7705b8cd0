declare module 'node-turn' {
  import type { Socket } from 'node:dgram';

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
    allocations: Record<string, { sockets: Socket[]; timer: NodeJS.Timeout }>;
    start(): void;
    stop(): void;
  }
}
