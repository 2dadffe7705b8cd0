import type { Clock } from './clock.ts';
import { Answer, type Call } from './http.ts';

/** How far the reads are behind the changes. */
const LAG_MS = 5000;

/** Changes whose answers hold something, and nothing that the app has to know. */
const ANSWERS_NOTHING = [
  /^POST .*\/auth\/signup\/evidence$/,
  /^PATCH \/users\/me\/(name|phone|marketing-consent)$/,
  /^(POST|DELETE) \/users\/me\/avatar\/photo$/,
  /^POST \/caveo\/reports(\/green|\/[^/]+\/withdrawal)?$/,
  /^POST \/ovelo\/v1\/posts$/,
  /^(POST|PUT) \/escorts\/v1\/provider\/(application|profile|profile\/submit|pause)$/,
];

/** Reads that change something themselves: a search is remembered, and a key is handed out once. */
const CHANGES_SOMETHING = /^\/(caveo\/search|messenger\/keys)\//;

interface Read {
  answer(): Promise<Answer>;
  /** What it answered before each of the last changes. */
  before: { changedAt: number; answer: Answer }[];
}

type Question = Pick<Call, 'method' | 'path' | 'query' | 'headers'>;

/**
 * Answers as loosely as the app has to bear it: reads are five seconds behind the changes, members that are null are left
 * out, and there are others that the app does not know. A change that has nothing to tell answers `{}`.
 */
export class LooseAnswers {
  isOn = false;
  private reads = new Map<string, Read>();
  /** When a change has first answered with these ids. */
  private madeAt = new Map<string, number>();

  constructor(private readonly clock: Clock) {}

  reset() {
    this.isOn = false;
    this.reads.clear();
    this.madeAt.clear();
  }

  /** `answer` has the back end's own answer, and is called again for the same read before later changes. */
  async to(call: Question, answer: () => Promise<Answer>): Promise<Answer> {
    if (!this.isOn) return answer();
    return call.method === 'GET' ? this.read(call, answer) : this.change(call, answer);
  }

  private async read({ path, query, headers }: Question, answer: () => Promise<Answer>) {
    const key = `${headers.authorization} ${path}?${query}`;
    const read = this.reads.get(key) ?? { answer, before: [] };
    const past = read.before.find(({ changedAt }) => this.isRecent(changedAt));
    if (past) return past.answer;

    const current = await answer();
    if (!isJson(current.body) || CHANGES_SOMETHING.test(path)) return current;
    const isNew = path.split('/').some((id) => this.isRecent(this.madeAt.get(decodeURIComponent(id))));
    if (isNew) return new Answer(404, { error: { code: 'NOT_FOUND', message: 'Not found' } });
    this.reads.set(key, read);
    return loosened(current);
  }

  private async change({ method, path }: Question, answer: () => Promise<Answer>) {
    const changedAt = this.clock.now();
    for (const read of this.reads.values()) {
      read.before = read.before.filter((past) => this.isRecent(past.changedAt));
      read.before.push({ changedAt, answer: loosened(await read.answer()) });
    }
    const result = await answer();
    // A sign-in answers with people who have been there before.
    for (const id of path.includes('/auth/') ? [] : idsIn(result.body)) {
      if (!this.madeAt.has(id)) this.madeAt.set(id, changedAt);
    }
    const isNothing = result.status < 300 && ANSWERS_NOTHING.some((pattern) => pattern.test(`${method} ${path}`));
    return isNothing ? new Answer(result.status, UNKNOWN_MEMBERS) : loosened(result);
  }

  private isRecent(time: number | undefined) {
    return time !== undefined && this.clock.now() - time < LAG_MS;
  }
}

const UNKNOWN_MEMBERS = { request_id: 'r-1', meta: { region: 'eu' } };

function loosened({ status, body, headers }: Answer): Answer {
  if (status >= 300) return new Answer(status, body, headers);
  if (body === undefined) return new Answer(200, {}, headers);
  if (!isJson(body) || Array.isArray(body)) return new Answer(status, body, headers);
  const told = Object.entries(body).filter(([, value]) => value !== null);
  return new Answer(status, { ...Object.fromEntries(told), ...UNKNOWN_MEMBERS }, headers);
}

const isJson = (body: unknown): body is object => typeof body === 'object' && body !== null && !Buffer.isBuffer(body);

const idsIn = (body: unknown): string[] =>
  isJson(body) ? [...JSON.stringify(body).matchAll(/"id":"([^"]+)"/g)].map(([, id = '']) => id) : [];
