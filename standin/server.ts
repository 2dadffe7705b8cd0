/*
 * Runs the HTTP server that puts all back ends behind one port. A request to /control is answered
 * straight away; any other is recorded, matched against the traffic rules, and then passed through
 * the loose answers to the routes. WebSocket-style upgrades take a path of their own but obey the
 * same rules. The back ends share one world and its clock, and get a tick both at a fixed interval
 * and before each routed call.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
// The real timers, even in a test that replaces the global ones.
import { clearInterval, setInterval } from 'node:timers';
import { setTimeout as wait } from 'node:timers/promises';
import { BACK_ENDS } from './backEnds.ts';
import { controlRoutes } from './control.ts';
import { Answer, type Call, compileRoutes, findRoute, parseBody, Refusal, readBody, send } from './http.ts';
import { LooseAnswers } from './looseAnswers.ts';
import { type Rule, Traffic } from './traffic.ts';
import { createWorld, type World } from './world.ts';

/**
 * Lets things fall due while nobody calls, for instance a check-in that runs out and has to push
 * an alarm.
 */
const TICK_MS = 250;

export interface StandIn {
  url: string;
  port: number;
  world: World;
  close(): Promise<void>;
}

/** Starts the server on a port of this machine; port 0 takes a free one. */
export async function startStandIn({
  port = 0,
  quiet = true,
}: {
  port?: number;
  quiet?: boolean;
} = {}): Promise<StandIn> {
  const world = createWorld(quiet ? () => {} : (line) => process.stdout.write(`${line}\n`));
  const traffic = new Traffic();
  const looseAnswers = new LooseAnswers(world.clock);
  const backEnds = BACK_ENDS.map((create) => create(world));

  const tick = () => {
    for (const backEnd of backEnds) backEnd.tick?.();
  };
  const reset = () => {
    traffic.reset();
    looseAnswers.reset();
    world.reset();
    for (const backEnd of backEnds) backEnd.reset();
  };
  // Back ends such as the circles are empty when constructed, so this first reset is what loads
  // their demo state.
  reset();

  const control = [
    ...compileRoutes('/control', controlRoutes(world, traffic, looseAnswers, { reset, tick })),
    ...backEnds.flatMap((backEnd) => compileRoutes('/control', backEnd.control ?? {})),
  ];
  // Kept apart from the control routes, so that a back end's own route can never be reached
  // through /control, nor the other way round.
  const routes = backEnds.flatMap((backEnd) => compileRoutes(backEnd.prefix, backEnd.routes));

  // Turns whatever a handler does into an answer. A handler may return a finished `Answer`, a
  // plain value for a 200, or nothing for a 204, as the drill-complete route does; if it throws,
  // `toRefusal` decides. An unknown path or a bad body is caught here too, because both are dealt
  // with inside the try.
  async function answer(
    to: typeof routes,
    call: Omit<Call, 'params' | 'body' | 'parts'>,
    raw: Buffer,
  ): Promise<Answer> {
    try {
      const { handler, params } = findRoute(to, call.method, call.path);
      const result = await handler({ ...call, ...parseBody(raw, call.headers['content-type']), params });
      if (result instanceof Answer) return result;
      return result === undefined ? new Answer(204) : new Answer(200, result);
    } catch (error) {
      return toRefusal(error);
    }
  }

  async function handle(request: IncomingMessage, response: ServerResponse) {
    allowLocalPages(request, response);
    // Sent from the world's clock and not the machine's, so that a client can follow a clock that
    // has been moved.
    response.setHeader('date', new Date(world.clock.now()).toUTCString());
    if (request.method === 'OPTIONS') return send(response, new Answer(204));

    const { method = 'GET' } = request;
    const url = new URL(request.url ?? '/', 'http://localhost');
    const path = url.pathname;
    // This response stays open as a stream of pushes. It is neither recorded nor subject to rules.
    if (path === '/push/listen') return world.phones.listen(url.searchParams.get('token') ?? '', response);

    const raw = await readBody(request);
    const call = { method, path, query: url.searchParams, headers: request.headers };
    // Has to come before the traffic is recorded and a rule is taken. Otherwise a rule that drops
    // every path would also cut off the call that removes it.
    if (path.startsWith('/control/')) return send(response, await answer(control, call, raw));

    traffic.record(request, url, raw);
    const rule = traffic.takeRule(method, path);
    // Here the routes have not run, so the call changes nothing. With 'answer' they do run, and
    // the connection is cut further down, after the effect.
    if (rule?.drop === true) return void response.destroy();
    // Without this, a call could find a state up to 250 ms old, for example a check-in that should
    // have run out.
    tick();
    // An answer prescribed by a rule replaces the routes entirely; they do not run and nothing
    // changes.
    const result = answerByRule(rule) ?? (await looseAnswers.to(call, () => answer(routes, call, raw)));
    // `ref: false` keeps a long delay from holding the process open.
    if (rule?.delayMs) await wait(rule.delayMs, undefined, { ref: false });
    if (rule?.drop) return void response.destroy();
    send(response, result);
  }

  const server = createServer((request, response) => {
    handle(request, response).catch((error: unknown) => {
      // The caller has closed the connection.
      if (!request.destroyed) console.error(error);
      response.destroy();
    });
  });

  // With the usual 5 seconds, a slow caller would send its next call into a connection that is being closed.
  server.keepAliveTimeout = 60_000;

  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    // A socket that emits an error without a listener would bring the whole process down.
    socket.on('error', () => socket.destroy());
    const url = new URL(request.url ?? '/', 'http://localhost');
    traffic.record(request, url);
    const rule = traffic.takeRule('GET', url.pathname);
    const open = !rule?.drop && !rule?.status;
    const taken =
      open &&
      backEnds.some(({ prefix, upgrade }) => url.pathname.startsWith(prefix) && upgrade?.(request, socket, head));
    if (!taken) socket.end(`HTTP/1.1 ${rule?.status ?? 404} Refused\r\nconnection: close\r\n\r\n`);
  });

  await new Promise<void>((resolve, reject) => {
    // Makes a failure to listen, such as a port already in use, reject the start and not go
    // unhandled.
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  const ticking = setInterval(tick, TICK_MS);
  // With port 0 the system picks the number, so it can be read only once the server listens.
  const { port: taken } = server.address() as AddressInfo;

  return {
    url: `http://127.0.0.1:${taken}`,
    port: taken,
    world,
    async close() {
      clearInterval(ticking);
      for (const backEnd of backEnds) backEnd.close?.();
      const closed = new Promise((resolve) => server.close(resolve));
      // `server.close` stops new connections but waits for the existing ones. Idle ones are kept
      // alive for a minute, so without this line closing could take that long.
      server.closeAllConnections();
      await closed;
    },
  };
}

/**
 * Undefined means that the rule prescribes no answer and the routes should run. A rule with only a
 * body answers 200; one with only a status answers without a body.
 */
function answerByRule(rule?: Rule) {
  if (rule?.status === undefined && rule?.body === undefined) return undefined;
  return new Answer(rule.status ?? 200, rule.body);
}

/**
 * A `Refusal` is an expected outcome and keeps its own status and code. Anything else is logged
 * here, and the caller learns no more than that it went wrong.
 */
function toRefusal(error: unknown) {
  if (error instanceof Refusal) {
    const { code, message, details } = error;
    return new Answer(error.status, { error: { message, code, details } });
  }
  console.error(error);
  return new Answer(500, { error: { message: 'Something went wrong.', code: 'INTERNAL' } });
}

/**
 * Anchored at both ends: localhost with or without a port matches, a longer host name that merely
 * starts with it does not.
 */
const LOCAL_PAGE = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/**
 * Lets pages served from this machine read the answers. It runs before any reply is sent, so
 * refusals and errors carry the headers too; other origins get none. A preflight gets the method
 * and header lists in addition, and the requested headers are simply echoed.
 */
function allowLocalPages(request: IncomingMessage, response: ServerResponse) {
  const { origin } = request.headers;
  if (!origin || !LOCAL_PAGE.test(origin)) return;
  response.setHeader('access-control-allow-origin', origin);
  // Other headers than a few are hidden from pages.
  response.setHeader('access-control-expose-headers', 'date');
  response.setHeader('vary', 'origin');
  if (request.method !== 'OPTIONS') return;
  response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader(
    'access-control-allow-headers',
    request.headers['access-control-request-headers'] ?? 'authorization',
  );
  response.setHeader('access-control-max-age', '600');
}
