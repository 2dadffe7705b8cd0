// A short authentication string of two public keys, made with HKDF-SHA256. Its windows of time are those of TOTP (RFC
// 6238), but no secret goes into it: whoever knows both public keys can work it out.

import { utf8ToBytes } from '#/platform/crypto';
import { orderedKeys } from './certificates';
import { derive, joinBytes } from './derive';

export const LINK_WINDOW_MS = 180000;

const codeLabel = utf8ToBytes('Kestrava-Messages-link-code-v1');

/** Six digits that both devices work out for themselves, from their two signing keys and the time. */
export function linkCodeForWindow(oneKey: string, otherKey: string, window: number): string {
  const windowBytes = new DataView(new ArrayBuffer(8));
  windowBytes.setUint32(0, window % 2 ** 32, true);
  windowBytes.setUint32(4, Math.floor(window / 2 ** 32), true);
  const info = joinBytes(codeLabel, new Uint8Array(windowBytes.buffer));
  const bytes = derive(orderedKeys(oneKey, otherKey), info, 4);
  const number = new DataView(bytes.buffer, bytes.byteOffset).getUint32(0);
  return String(number % 1000000).padStart(6, '0');
}

export const linkCode = (oneKey: string, otherKey: string, time = Date.now(), windowMs = LINK_WINDOW_MS) =>
  linkCodeForWindow(oneKey, otherKey, Math.floor(time / windowMs));

/** A code is still good in the window after the one it was shown in. */
export function linkCodeMatches(
  oneKey: string,
  otherKey: string,
  code: string,
  time = Date.now(),
  windowMs = LINK_WINDOW_MS,
): boolean {
  const window = Math.floor(time / windowMs);
  return [window, window - 1].some((shown) => code === linkCodeForWindow(oneKey, otherKey, shown));
}

export const formatLinkCode = (code: string) => code.replace(/^(\d{3})(\d{3})$/, '$1 $2');
