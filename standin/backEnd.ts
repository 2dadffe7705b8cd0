import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { Routes } from './http.ts';
import type { World } from './world.ts';

/** One of the back ends that the stand-in plays. It keeps its own state until `reset`. */
interface BackEnd {
  /**
   * What all its paths begin with, such as `/caveo`; the main back end's parts begin with nothing or a subject of
   * theirs.
   */
  prefix: string;
  routes: Routes;
  /** Calls with which tests steer this back end; their paths begin with `/control`, whatever the prefix. */
  control?: Routes;
  /** Returns to the demo data. Also called once before the first request. */
  reset(): void;
  /**
   * For what happens after some time. Called a few times a second, before each call and after a change of the clock.
   */
  tick?(): void;
  /** Takes a websocket or another long connection under its prefix; returns false for any other. */
  upgrade?(request: IncomingMessage, socket: Duplex, head: Buffer): boolean;
  /** Ends long connections when the server stops. */
  close?(): void;
}

export type CreateBackEnd = (world: World) => BackEnd;
