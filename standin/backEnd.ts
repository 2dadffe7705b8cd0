import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { Routes } from './http.ts';
import type { World } from './world.ts';

/** One of the back ends that the stand-in plays. It keeps its own state and gives it up on `reset`. */
export interface BackEnd {
  /** What all its paths begin with, such as `/caveo`; the main back end's parts begin with nothing or a subject of theirs. */
  prefix: string;
  routes: Routes;
  /** Calls with which tests steer this back end; their paths begin with `/control`, whatever the prefix. */
  control?: Routes;
  /** Back to the seed. Called once before the first request, too. */
  reset(): void;
  /** For what happens by itself. Called a few times a second, before each of its calls and after a change of the clock. */
  tick?(): void;
  /** Takes a websocket or another long connection under its prefix; returns false when it is none of its own. */
  upgrade?(request: IncomingMessage, socket: Duplex, head: Buffer): boolean;
  /** Ends long connections when the server stops. */
  close?(): void;
}

export type CreateBackEnd = (world: World) => BackEnd;
