import { DEMO_PASSWORD } from './seed.ts';
import { type StandIn, startStandIn } from './server.ts';

// biome-ignore lint/suspicious/noExplicitAny: a test reads each answer as the form it expects.
type Json = any;

export interface Reply {
  status: number;
  body: Json;
}

export type Ask = (method: string, path: string, body?: unknown) => Promise<Reply>;

/** A stand-in of a test's own, with people who are signed in to it. */
export async function startForTest() {
  const server: StandIn = await startStandIn();

  const askAs =
    (token?: string, headers = {}): Ask =>
    async (method, path, body) => {
      const response = await fetch(server.url + path, {
        method,
        headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }), ...headers },
        body: body === undefined ? undefined : JSON.stringify(body),
      });
      const text = await response.text();
      return { status: response.status, body: text ? JSON.parse(text) : null };
    };

  const ask = askAs();
  const signIn = async (username: string) => {
    const { body } = await ask('POST', '/auth/login', { email: `${username}@example.com`, password: DEMO_PASSWORD });
    return body as { accessToken: string; refreshToken: string; user: { id: string } };
  };

  /** The pushes that reach the phone with this push token. */
  const listen = async (token: string) => {
    const stop = new AbortController();
    const response = await fetch(`${server.url}/push/listen?token=${token}`, { signal: stop.signal });
    const reader = response.body?.getReader();
    let text = '';
    return {
      stop: () => stop.abort(),
      async next(): Promise<Record<string, string>> {
        for (;;) {
          const event = /data: (.*)\n\n/.exec(text);
          if (event) {
            text = text.slice(event.index + event[0].length);
            return JSON.parse(event[1] ?? '');
          }
          text += Buffer.from((await reader?.read())?.value ?? []).toString();
        }
      },
    };
  };

  return {
    server,
    listen,
    ask,
    askAs,
    signIn,
    /** The calls of a demo person. */
    as: async (username: string) => askAs((await signIn(username)).accessToken),
  };
}

export type TestServer = Awaited<ReturnType<typeof startForTest>>;
