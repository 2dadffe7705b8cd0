import { parseJson } from '#/api/http';
import { isRecord } from '#/api/records';
import { flag, isText, positive, tidy } from './fields';

interface GroupBody {
  text: string;
  dm?: number;
  fw?: boolean;
}

/** A group text is sent bare. With a timer or a mark it is wrapped, and so is a text that looks wrapped itself. */
export function encodeGroupBody(text: string, dm?: number, forwarded?: boolean): string {
  if (!positive(dm) && !forwarded && decodeGroupBody(text).text === text) return text;
  return JSON.stringify({ b: text, dm: positive(dm), fw: flag(forwarded) });
}

export function decodeGroupBody(text: string): GroupBody {
  const value = parseJson(text);
  if (!isRecord(value) || !isText(value.b)) return { text };
  return tidy({ text: value.b, dm: positive(value.dm), fw: value.fw === 1 || undefined });
}
