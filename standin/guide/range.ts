import { Answer } from '../http.ts';

/**
 * A file, whole or the part that the `Range` header asks for. A video element seeks only where it gets parts; from a
 * server without them every seek leads back to the beginning.
 */
export function fileAnswer(data: Buffer, type: string, range?: string): Answer {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes' };
  const asked = /^bytes=(\d*)-(\d*)$/.exec(range ?? '');
  if (!asked || (!asked[1] && !asked[2])) return new Answer(200, data, headers);

  const last = data.length - 1;
  // "-500" asks for the last 500 bytes.
  const start = asked[1] ? Number(asked[1]) : Math.max(0, data.length - Number(asked[2]));
  const end = asked[1] && asked[2] ? Math.min(Number(asked[2]), last) : last;
  if (start > end) return new Answer(416, undefined, { 'content-range': `bytes */${data.length}` });
  return new Answer(206, data.subarray(start, end + 1), {
    ...headers,
    'content-range': `bytes ${start}-${end}/${data.length}`,
  });
}
