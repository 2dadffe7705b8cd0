import type { IncomingMessage } from 'node:http';
import { parseBody } from './http.ts';

interface RecordedRequest {
  method: string;
  path: string;
  /** With its question mark, or empty. */
  query: string;
  headers: IncomingMessage['headers'];
  /** The JSON, or for a form the list of its parts (text parts with their text). */
  body: unknown;
  time: number;
}

/** How the next matching calls are answered instead of, or on top of, the usual. */
export interface Rule {
  method?: string;
  /** May hold `*`, which stands for any text. */
  path: string;
  status?: number;
  body?: unknown;
  delayMs?: number;
  /**
   * `true`: the connection breaks before the call is handled. `"answer"`: it is handled, and only the answer is lost.
   */
  drop?: boolean | 'answer';
  /** For how many calls; without it, for all. */
  times?: number;
}

const escapeForPattern = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, '\\$&');

/** Records the calls that arrive, and lets tests change how they are answered. */
export class Traffic {
  requests: RecordedRequest[] = [];
  private rules: Rule[] = [];

  record({ method = 'GET', headers }: IncomingMessage, url: URL, raw: Buffer = Buffer.alloc(0)) {
    const body = readable(raw, headers['content-type']);
    this.requests.push({ method, path: url.pathname, query: url.search, headers, body, time: Date.now() });
  }

  addRule(rule: Rule) {
    this.rules.push({ ...rule });
  }

  clearRules() {
    this.rules = [];
  }

  /** The oldest rule that still has calls left for this one, counted down. */
  takeRule(method: string, path: string): Rule | undefined {
    const rule = this.rules.find(
      (candidate) =>
        (candidate.method?.toUpperCase() ?? method) === method &&
        candidate.times !== 0 &&
        new RegExp(`^${escapeForPattern(candidate.path).replaceAll('*', '.*')}$`).test(path),
    );
    if (rule?.times) rule.times -= 1;
    return rule;
  }

  reset() {
    this.requests = [];
    this.rules = [];
  }
}

function readable(raw: Buffer, type?: string) {
  try {
    const { body, parts } = parseBody(raw, type);
    if (parts.length === 0) return body;
    return parts.map(({ data, ...part }) => ({
      ...part,
      size: data.length,
      text: part.fileName ? undefined : data.toString(),
    }));
  } catch {
    return raw.toString();
  }
}
