// Ed25519 signatures (RFC 8032) over two public keys. There are no names, no times and no end of validity, unlike in an
// X.509 certificate: a device is removed by taking it out of the registry.

import { bytesToHex, ed25519Sign, ed25519Verify, hexToBytes, sha256, utf8ToBytes } from '#/platform/crypto';
import { joinBytes, keyBytes } from './derive';

const certificatePrefix = utf8ToBytes('Kestrava-Messages-device-cert-v1|');

export const deviceCertMsg = (anchorPub: string, devicePub: string) =>
  joinBytes(certificatePrefix, keyBytes(anchorPub), keyBytes(devicePub));

/** Signed by an account's first device for each of its other devices. */
export const signDeviceCert = (anchorPriv: string, anchorPub: string, devicePub: string): string =>
  bytesToHex(ed25519Sign(deviceCertMsg(anchorPub, devicePub), hexToBytes(anchorPriv)));

export function verifyDeviceCert(anchorPub: string, devicePub: string, cert: string): boolean {
  try {
    return ed25519Verify(hexToBytes(cert), deviceCertMsg(anchorPub, devicePub), keyBytes(anchorPub));
  } catch {
    return false;
  }
}

/** Orders the two keys as text, so that both sides get the same value. */
export const orderedKeys = (one: string, other: string) =>
  one < other ? joinBytes(keyBytes(one), keyBytes(other)) : joinBytes(keyBytes(other), keyBytes(one));

/** The safety number: equal on both phones unless somebody has replaced a key. */
export const safetyFingerprint = (one: string, other: string): string => bytesToHex(sha256(orderedKeys(one, other)));
