/** Inputs are checked before a library sees them, so that both forms refuse the same ones. */
export function checkLength(name: string, bytes: Uint8Array, length: number) {
  if (bytes.length !== length) throw new RangeError(`${name} must be ${length} bytes long, not ${bytes.length}`);
}

export function checkHex(text: string) {
  if (text.length % 2 !== 0 || !/^[0-9a-fA-F]*$/.test(text)) throw new TypeError('Not hexadecimal text');
}

export function checkBase64(text: string) {
  if (text.length % 4 !== 0 || !/^[a-z0-9+/]*={0,2}$/i.test(text)) throw new TypeError('Not base64 text');
}

/** The y coordinates of the eight Ed25519 points of small order: under such a key one signature fits every message. */
const smallOrderY = new Set([
  '0000000000000000000000000000000000000000000000000000000000000000',
  '0100000000000000000000000000000000000000000000000000000000000000',
  '26e8958fc2b227b045c3f489f2ef98f0d5dfac05d3c63339b13802886d53fc05',
  'c7176a703d4dd84fba3c0b760d10670f2a2053fa2c39ccc64ec7fd7792ac037a',
  'ecffffffffffffffffffffffffffffffffffffffffffffffffffffffffffff7f',
]);

/** Whether a signing key is written in its one canonical form and is not a point of small order. */
export function isSoundSigningKey(publicKey: Uint8Array): boolean {
  const y = Array.from(publicKey);
  y[31] = (y[31] ?? 0) & 0x7f;
  const belowPrime = y[31] !== 0x7f || (y[0] ?? 0) < 0xed || y.slice(1, 31).some((byte) => byte !== 0xff);
  return belowPrime && !smallOrderY.has(y.map((byte) => byte.toString(16).padStart(2, '0')).join(''));
}
