import { bytesToUtf8, utf8ToBytes } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import { seal, unseal } from './keys';

/** A sealed list has one of few sizes, so that its size does not tell how many people are in it. */
const BUCKETS = [4096, 16_384, 65_536];
const LARGEST = 65_536;
const HEADER_BYTES = 4;

const bucketOf = (size: number) => BUCKETS.find((bucket) => bucket >= size) ?? Math.ceil(size / LARGEST) * LARGEST;

/** The length, the content, and zeros up to the next size. */
export function padToBucket(content: Uint8Array): Uint8Array {
  const padded = new Uint8Array(bucketOf(HEADER_BYTES + content.length));
  new DataView(padded.buffer).setUint32(0, content.length);
  padded.set(content, HEADER_BYTES);
  return padded;
}

export function unpad(padded: Uint8Array): Uint8Array {
  if (padded.length < HEADER_BYTES) throw new Error('[backup] padded blob too short');
  const length = new DataView(padded.buffer, padded.byteOffset).getUint32(0);
  if (length > padded.length - HEADER_BYTES) throw new Error('[backup] padded blob length header invalid');
  return padded.subarray(HEADER_BYTES, HEADER_BYTES + length);
}

export const sealBlob = (people: readonly BackupPerson[], masterKey: Uint8Array): string =>
  seal(masterKey, padToBucket(utf8ToBytes(JSON.stringify({ v: 1, people }))));

/** Fails with another key, and when what was sealed is no list of people. */
export function openBlob(sealed: string, masterKey: Uint8Array): BackupPerson[] {
  const content = JSON.parse(bytesToUtf8(unpad(unseal(masterKey, sealed, 'sealed blob'))));
  if (content?.v !== 1 || !Array.isArray(content.people)) throw new Error('[backup] unknown blob shape');
  return content.people.filter((person: Partial<BackupPerson> | null) => person?.userId);
}
