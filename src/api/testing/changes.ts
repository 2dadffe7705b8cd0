import { startForTest, type TestServer } from '../../../standin/testing.ts';
import type { Change, Outcome } from '../outcome';

/** What a row may use to come by its change. */
export interface Scene<App> {
  app: App;
  /** A call of the stand-in back end, past the app. */
  ask: TestServer['ask'];
  /** The access token of Marisol, who makes the change. */
  token: string;
  /** That of another demo person. */
  tokenOf(username: string): Promise<string>;
  /** Makes a change that has to be there before, and gives its answer. */
  made<Answer>(change: Change<Answer>): Promise<Answer>;
}

export type Rows<App> = Record<string, (scene: Scene<App>) => Change | Promise<Change>>;

interface Call {
  isChange: boolean;
  /** Method, address and body. */
  text: string;
  /** Lets the call reach the back end, and gives its answer. */
  pass(): Promise<Response>;
}

/** One way in which a line treats the calls of a change. A new one is made for each test. */
type Line = () => (call: Call) => Promise<Response>;

const lost = () => Promise.reject(new TypeError('Network request failed'));
const inPlace = (status: number, body: string): Line => {
  return () => () => Promise.resolve(new Response(body, { status }));
};

const PAGE = '<!doctype html><title>Sign in to the hotel</title>';
const GATEWAY = JSON.stringify({ error: { code: 404, message: 'Not Found', status: 'NOT_FOUND' } });

/** `end`: how a change ends on this line. `isMade`: whether it has arrived. */
const LINES: Record<string, { line: Line; end: Outcome['end']; isMade: boolean }> = {
  'a line that works': { end: 'done', isMade: true, line: () => (call) => call.pass() },
  'a line that loses the answer': {
    end: 'done',
    isMade: true,
    line: () => {
      let first: string | undefined;
      return (call) => {
        if (call.isChange) first ??= call.text;
        return call.text === first ? call.pass().then(lost) : call.pass();
      };
    },
  },
  'a line that loses the answer and then dies': {
    end: 'unknown',
    isMade: true,
    line: () => {
      let isDead = false;
      return (call) => {
        if (isDead) return lost();
        isDead = call.isChange;
        return isDead ? call.pass().then(lost) : call.pass();
      };
    },
  },
  'a line that carries no change': {
    end: 'unknown',
    isMade: false,
    line: () => (call) => (call.isChange ? lost() : call.pass()),
  },
  "a hotel's page with status 200": { end: 'unknown', isMade: false, line: inPlace(200, PAGE) },
  "a gateway's record with status 404": { end: 'refused', isMade: false, line: inPlace(404, GATEWAY) },
};

/** These let the user in, and change nothing of hers. */
const isEntrance = /handoff|\/auth\/(login|refresh)$/;

interface Options<App> {
  /** Lines that mean something else to this back end. */
  without?: readonly string[];
  /** Reads something with a new token: a back end that is entered by hand-off has forgotten earlier tests' sessions. */
  enter?(app: App, token: string): Promise<unknown>;
}

/**
 * Makes each change on every kind of line. What is said of its end must be true, and on a line that works again, the
 * next attempt makes it, but sends nothing a second time that has arrived. A row says how to come by the change, which
 * must be one that can be looked up.
 */
export function testChanges<App>(load: () => App, rows: Rows<App>, options: Options<App> = {}) {
  const { without = [], enter } = options;
  const { fetch, setTimeout } = globalThis;
  let standIn: TestServer;
  let app: App;
  let settle: typeof import('../outcome').settle;
  let answerOf: typeof import('../outcome').answerOf;
  let treat: ReturnType<Line>;
  let arrived: string[] = [];

  beforeAll(async () => {
    standIn = await startForTest();
    process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;
    jest.resetModules();
    app = load();
    ({ settle, answerOf } = require('../outcome'));
    // Pauses and time limits are there, and take a tenth of their time.
    globalThis.setTimeout = ((run: () => void, ms = 0) => setTimeout(run, ms / 10)) as typeof setTimeout;
    globalThis.fetch = (url, request) => {
      const { method = 'GET', body } = request ?? {};
      const isChange = method !== 'GET' && !isEntrance.test(String(url));
      const text = `${method} ${url} ${body}`;
      return treat({
        isChange,
        text,
        pass() {
          if (isChange) arrived.push(text);
          return fetch(url, request);
        },
      });
    };
  });
  afterAll(async () => {
    Object.assign(globalThis, { fetch, setTimeout });
    await standIn.server.close();
  });

  const cases = Object.keys(rows)
    .flatMap((row) => Object.keys(LINES).map((line) => [row, line] as const))
    .filter(([, line]) => !without.includes(line));
  test.each(cases)('%s: %s', async (row, line) => {
    const { line: badLine, end, isMade } = LINES[line] as (typeof LINES)[string];
    treat = (call) => call.pass();
    await standIn.ask('POST', '/control/reset');
    const tokenOf = async (username: string) => {
      const { accessToken } = await standIn.signIn(username);
      await enter?.(app, accessToken);
      return accessToken;
    };
    const scene: Scene<App> = {
      app,
      ask: standIn.ask,
      token: await tokenOf('marisol'),
      tokenOf,
      made: (change) => answerOf(settle(change)),
    };
    const change = await (rows[row] as Rows<App>[string])(scene);

    arrived = [];
    treat = badLine();
    const outcome = await settle(change);
    treat = (call) => call.pass();
    expect({ end: outcome.end, isMade: (await change.find?.()) !== false }).toEqual({ end, isMade });

    if (end === 'done') return;
    expect(await settle(change, end === 'unknown')).toMatchObject({ end: 'done' });
    if (isMade) expect(arrived.filter((call) => call === arrived[0])).toHaveLength(1);
  });
}
