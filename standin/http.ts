import type { IncomingMessage, ServerResponse } from 'node:http';

/** One call, read and parsed. `params` are the `:names` of the route. */
export interface Call {
  method: string;
  path: string;
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingMessage['headers'];
  /** The JSON body, or null. */
  body: unknown;
  /** The parts of a multipart form; empty for any other body. */
  parts: Part[];
}

export interface Part {
  name: string;
  fileName?: string;
  type?: string;
  data: Buffer;
}

/** A handler returns the JSON answer, nothing (204), or an `Answer` of its own; it refuses by throwing `Refusal`. */
export type Handler = (call: Call) => unknown;
export type Routes = Record<string, Handler>;

/** The same routes with a beginning put before each path. */
export const under = (prefix: string, routes: Routes): Routes =>
  Object.fromEntries(Object.entries(routes).map(([key, handler]) => [key.replace(' ', ` ${prefix}`), handler]));

export class Answer {
  constructor(
    readonly status: number,
    readonly body?: unknown,
    readonly headers: Record<string, string> = {},
  ) {}
}

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details?: unknown,
  ) {
    super(message);
  }
}

export const refuse = (status: number, code: string, message: string, details?: unknown): never => {
  throw new Refusal(status, code, message, details);
};

interface Route {
  method: string;
  pattern: RegExp;
  names: string[];
  handler: Handler;
}

/** `'POST /alarms/:id/respond'` under the prefix `''` or, say, `/caveo`. */
export function compileRoutes(prefix: string, routes: Routes): Route[] {
  return Object.entries(routes).map(([key, handler]) => {
    const [method = '', path = ''] = key.split(' ');
    const names: string[] = [];
    const pattern = `${prefix}${path}`.replace(/:(\w+)/g, (_, name: string) => {
      names.push(name);
      return '([^/]+)';
    });
    return { method, pattern: new RegExp(`^${pattern}$`), names, handler };
  });
}

export function findRoute(routes: Route[], method: string, path: string) {
  let known = false;
  for (const route of routes) {
    const match = route.pattern.exec(path);
    if (!match) continue;
    known = true;
    if (route.method !== method) continue;
    const params = Object.fromEntries(route.names.map((name, index) => [name, decode(match[index + 1] ?? '')]));
    return { handler: route.handler, params };
  }
  return refuse(
    known ? 405 : 404,
    known ? 'METHOD_NOT_ALLOWED' : 'NOT_FOUND',
    known ? 'Method not allowed' : 'Not found',
  );
}

function decode(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    return refuse(400, 'BAD_REQUEST', 'The address is not readable');
  }
}

export async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

export function parseBody(raw: Buffer, type = ''): Pick<Call, 'body' | 'parts'> {
  const boundary = /^multipart\/form-data.*boundary="?([^";]+)/i.exec(type)?.[1];
  if (boundary) return { body: null, parts: readParts(raw, boundary) };
  if (raw.length === 0) return { body: null, parts: [] };
  if (!type.includes('json')) return { body: null, parts: [{ name: '', type, data: raw }] };
  try {
    return { body: JSON.parse(raw.toString()), parts: [] };
  } catch {
    return refuse(400, 'BAD_REQUEST', 'The body is not JSON');
  }
}

function readParts(raw: Buffer, boundary: string): Part[] {
  const mark = Buffer.from(`--${boundary}`);
  const parts: Part[] = [];
  let start = raw.indexOf(mark);
  while (start !== -1) {
    const end = raw.indexOf(mark, start + mark.length);
    if (end === -1) break;
    // Each part is: CRLF, headers, an empty line, the data, CRLF.
    const part = raw.subarray(start + mark.length + 2, end - 2);
    const gap = part.indexOf('\r\n\r\n');
    const head = part.subarray(0, gap).toString();
    parts.push({
      name: /[; ]name="([^"]*)"/i.exec(head)?.[1] ?? '',
      fileName: /filename="([^"]*)"/i.exec(head)?.[1],
      type: /content-type: *([^\r\n]+)/i.exec(head)?.[1],
      data: part.subarray(gap + 4),
    });
    start = end;
  }
  return parts;
}

export function send(response: ServerResponse, answer: Answer) {
  const { status, body, headers } = answer;
  if (body === undefined) {
    response.writeHead(status, headers).end();
  } else if (Buffer.isBuffer(body) || typeof body === 'string') {
    response.writeHead(status, headers).end(body);
  } else {
    response.writeHead(status, { 'content-type': 'application/json', ...headers }).end(JSON.stringify(body));
  }
}
