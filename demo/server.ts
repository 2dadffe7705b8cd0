/*
 * Runs the demo from three local HTTP servers, one for the outer page and one for each phone.
 * startDemo bundles the browser scripts first, then opens the phones' servers, because the outer
 * page's settings must name their addresses, and opens the outer server last. A request is looked
 * up by its path in a table of answers. On a phone's server, whatever the table lacks goes on to
 * the server of the app's page, web sockets included. Closing the demo closes the three together.
 */
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, request, type Server, type ServerResponse } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import type { Duplex } from 'node:stream';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { DEMO_PASSWORD, DEMO_SIGN_INS } from '../standin/seed.ts';
import type { DemoSettings } from './page/settings.ts';
import { prepareStorage } from './phoneStorage.ts';

const LATER_MS = 30 * 60_000;

interface DemoOptions {
  /** Where the app's page comes from: the development server, or the exported page. */
  pageUrl: string;
  standInUrl: string;
  lookupAppKey?: string;
  /** The wanted port. The phones have the third and fourth from there; where one is taken, any free one. */
  port?: number;
}

export interface Demo {
  url: string;
  close(): void;
}

type Answer = [type: string, body: string | Uint8Array];
type Answers = Record<string, (query: URLSearchParams) => Promise<Answer>>;

/**
 * Two phones side by side, in one page. Each phone is the app's own page, passed on under a port of its own: the
 * browser gives each port a storage of its own, as two phones have it.
 */
export async function startDemo({ pageUrl, standInUrl, lookupAppKey, port = 0 }: DemoOptions): Promise<Demo> {
  const read = (path: string) => readFile(fileURLToPath(new URL(path, import.meta.url)));
  const [page, inPhone, newPhone] = await Promise.all(['page', 'inPhone', 'newPhone'].map(compile));
  // Each setting becomes an assignment in front of the phone's bundle, so it is there before the
  // bundle runs. Without a lookupAppKey, JSON.stringify returns undefined, and the line still is
  // valid script that assigns undefined.
  const standInSettings = Object.entries({ standInUrl, lookupAppKey })
    .map(([name, value]) => `window.${name} = ${JSON.stringify(value)};\n`)
    .join('');

  const phone: Answers = {
    '/demo/phone.js': async () => ['text/javascript', standInSettings + inPhone],
    '/demo/new': async () => ['text/html', `<!doctype html><title>A new phone</title><script>${newPhone}</script>`],
    '/demo/storage': async (query) => {
      // A missing or empty owner gives the storage of a first start; any other value is taken as
      // the username to sign in.
      const username = query.get('owner');
      const storage = prepareStorage(standInUrl, username ? { signedInAs: { username } } : { isFirstStart: true });
      return ['application/json', JSON.stringify(await storage)];
    },
  };
  // Port 0 stays 0, which lets the system choose; a wanted port of 8080 gives the phones 8082 and
  // 8083. Their addresses are known only once they listen, so this comes before the settings.
  const phones = await Promise.all([2, 3].map((place) => listen(serve(phone, pageUrl), port && port + place)));

  const settings: DemoSettings = {
    start: String(Date.now()),
    phones: phones.map(urlOf) as [string, string],
    people: DEMO_SIGN_INS.filter(({ isPending }) => !isPending).map(({ username, workingName, note }) => ({
      username,
      workingName,
      note,
    })),
    signIn: `Sign in as ${DEMO_SIGN_INS[0]?.email}, ${DEMO_PASSWORD}`,
  };
  let offsetMs = 0;
  const both = await listen(
    serve({
      '/': async () => ['text/html; charset=utf-8', await read('page/index.html')],
      '/page.css': async () => ['text/css', await read('page/page.css')],
      '/page.js': async () => ['text/javascript', page ?? ''],
      '/mark.svg': async () => ['image/svg+xml', await read('../brand/mark.svg')],
      '/settings.json': async () => ['application/json', JSON.stringify(settings)],
      '/later': async () => {
        offsetMs += LATER_MS;
        const headers = { 'content-type': 'application/json' };
        const body = JSON.stringify({ offsetMs });
        return [
          'application/json',
          await (await fetch(`${standInUrl}/control/clock`, { method: 'POST', headers, body })).text(),
        ];
      },
    }),
    port,
  );

  return {
    url: urlOf(both),
    close() {
      for (const server of [both, ...phones]) {
        server.close();
        // close() by itself takes no new connections but lets a running request finish, which
        // could hold up the end of the process.
        server.closeAllConnections();
      }
    },
  };
}

const urlOf = (server: Server) => `http://localhost:${(server.address() as AddressInfo).port}`;

async function compile(name: string): Promise<string> {
  const entry = fileURLToPath(new URL(`page/${name}.ts`, import.meta.url));
  // The bundle stays in memory, and the function around it keeps its names out of the page's
  // global scope.
  const { outputFiles } = await build({ entryPoints: [entry], bundle: true, write: false, format: 'iife' });
  return outputFiles[0]?.text ?? '';
}

function listen(server: Server, port: number): Promise<Server> {
  return new Promise((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      // The new promise takes the place of this one, so the caller just waits longer. The second
      // try asks for port 0 and is never repeated, because a failure there rejects.
      if (port && error.code === 'EADDRINUSE') resolve(listen(server, 0));
      else reject(error);
    });
    server.listen(port, '127.0.0.1', () => resolve(server));
  });
}

/** Gives its own answers; everything else comes from the other server, where there is one. */
function serve(answers: Answers, otherwise?: string): Server {
  const server = createServer(async (call, response) => {
    const { pathname, searchParams } = new URL(call.url ?? '/', 'http://localhost');
    const answer = answers[pathname];
    if (answer) {
      await answer(searchParams).then(
        ([type, body]) => response.setHeader('content-type', type).end(body),
        (error) => response.writeHead(500).end(String(error)),
      );
    } else if (otherwise) passOn(call, response, otherwise);
    else response.writeHead(404).end();
  });
  // Live reloading.
  if (otherwise) server.on('upgrade', (call, socket, head) => passOnSocket(call, socket, head, otherwise));
  return server;
}

/** The app's page gets one more script, which runs before its own. */
function passOn(call: IncomingMessage, response: ServerResponse, to: string) {
  const { method, headers } = call;
  // The script is put in as text, so the other server is asked not to compress its answer.
  const onward = request(new URL(call.url ?? '/', to), { method, headers: { ...headers, 'accept-encoding': '' } });
  onward.on('response', async (answer) => {
    // The added script makes the page longer than the length that was announced.
    const { 'content-length': _, ...answerHeaders } = answer.headers;
    response.writeHead(answer.statusCode ?? 502, answerHeaders);
    if (!answer.headers['content-type']?.startsWith('text/html')) return answer.pipe(response);
    const html = Buffer.concat(await answer.toArray()).toString();
    response.end(html.replace('<head>', '<head><script src="/demo/phone.js"></script>'));
  });
  onward.on('error', () => response.writeHead(502).end());
  call.pipe(onward);
}

function passOnSocket({ method, url, rawHeaders }: IncomingMessage, socket: Duplex, head: Buffer, to: string) {
  const { hostname, port } = new URL(to);
  const onward = connect(Number(port), hostname);
  // Names and values take turns in rawHeaders: Host, a, Upgrade, b becomes the two lines "Host: a"
  // and "Upgrade: b". The handshake is written by hand, since from here on the connection is raw
  // bytes.
  const headers = rawHeaders.map((text, index) => text + (index % 2 ? '\r\n' : ': ')).join('');
  onward.write(`${method} ${url} HTTP/1.1\r\n${headers}\r\n`);
  // Bytes that had already been read behind the request's headers; without them the other side
  // would miss the start of the stream.
  onward.write(head);
  socket.pipe(onward).pipe(socket);
  // An error on one side ends both. A socket error that nobody listens for would end the whole
  // process.
  for (const end of [socket, onward]) end.on('error', () => [socket, onward].map((each) => each.destroy()));
}
