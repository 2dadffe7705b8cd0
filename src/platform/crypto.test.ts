import * as phone from './crypto';
import vectors from './crypto.vectors.json';
import * as browser from './crypto.web';

describe.each([
  ['phone', phone],
  ['browser', browser],
])('cryptography of the %s', (_, crypto) => {
  const { hexToBytes: bytes, bytesToHex: hex, utf8ToBytes } = crypto;

  /** The same bytes with one bit turned. */
  const spoil = (text: string, at: number) => {
    const spoiled = bytes(text);
    const index = at < 0 ? spoiled.length + at : at;
    spoiled[index] = (spoiled[index] ?? 0) ^ 1;
    return spoiled;
  };

  test('SHA-256 gives the published value', () => {
    expect(hex(crypto.sha256(utf8ToBytes('abc')))).toBe(
      'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad',
    );
  });

  test.each(vectors.hkdf)('HKDF: $from', ({ key, salt, info, output }) => {
    expect(hex(crypto.hkdfSha256(bytes(key), bytes(salt), bytes(info), output.length / 2))).toBe(output);
  });

  test.each(vectors.pbkdf2)('PBKDF2: $from', async ({ secret, salt, rounds, output }) => {
    expect(hex(await crypto.pbkdf2Sha256(utf8ToBytes(secret), utf8ToBytes(salt), rounds, output.length / 2))).toBe(
      output,
    );
  });

  test('Argon2id gives the published value, and lets the page go on meanwhile', async () => {
    const key = crypto.argon2id(utf8ToBytes('password'), utf8ToBytes('somesalt'), { t: 2, m: 256, p: 1 }, 32);
    let ticks = 0;
    const clock = setInterval(() => (ticks += 1), 1);
    expect(hex(await key)).toBe('9dfeb910e80bad0311fee20f9c0e2b12c17987b4cac90c2ef54d5b3021c68bfe');
    clearInterval(clock);
    // On a phone a native thread does the work, for which the test's library has no counterpart.
    if (crypto === browser) expect(ticks).toBeGreaterThan(0);
  });

  test.each(vectors.x25519)('X25519: $from', ({ scalar, publicKey, point, secret }) => {
    expect(hex(crypto.x25519SharedSecret(bytes(scalar), bytes(point)))).toBe(secret);
    if (publicKey) expect(hex(crypto.x25519PublicKey(bytes(scalar)))).toBe(publicKey);
  });

  test.each(vectors.x25519SmallOrder)('X25519 refuses the small-order point %s', (point) => {
    const { secretKey } = crypto.x25519KeyPair();
    expect(() => crypto.x25519SharedSecret(secretKey, bytes(point))).toThrow();
  });

  test.each(vectors.ed25519)('Ed25519: $from', ({ secretKey, publicKey, message, signature }) => {
    expect(hex(crypto.ed25519Sign(bytes(message), bytes(secretKey)))).toBe(signature);
    expect(crypto.ed25519Verify(bytes(signature), bytes(message), bytes(publicKey))).toBe(true);
    expect(crypto.ed25519Verify(spoil(signature, 0), bytes(message), bytes(publicKey))).toBe(false);
    expect(crypto.ed25519Verify(bytes(signature), bytes(`${message}00`), bytes(publicKey))).toBe(false);
    expect(crypto.ed25519Verify(bytes(signature).subarray(1), bytes(message), bytes(publicKey))).toBe(false);
  });

  test('Ed25519 refuses a signature whose second half is not below the group order', () => {
    const { publicKey, message, signature } = vectors.ed25519[1] as (typeof vectors.ed25519)[number];
    const order = 2n ** 252n + 27742317777372353535851937790883648493n;
    const reversed = (text: string) => (text.match(/../g) ?? []).reverse().join('');
    const half = BigInt(`0x${reversed(signature.slice(64))}`) + order;
    const sameSignature = signature.slice(0, 64) + reversed(half.toString(16).padStart(64, '0'));
    expect(crypto.ed25519Verify(bytes(sameSignature), bytes(message), bytes(publicKey))).toBe(false);
  });

  test.each([
    ['of small order', `01${'00'.repeat(31)}`],
    ['of small order with a sign', `01${'00'.repeat(30)}80`],
    ['not in canonical form', `ee${'ff'.repeat(30)}7f`],
  ])('Ed25519 refuses a key %s, under which one signature fits every message', (_name, publicKey) => {
    const fitsAll = `01${'00'.repeat(63)}`;
    expect(crypto.ed25519Verify(bytes(fitsAll), utf8ToBytes('any message'), bytes(publicKey))).toBe(false);
  });

  const ciphers = {
    chacha20poly1305: { seal: crypto.chacha20poly1305Seal, open: crypto.chacha20poly1305Open },
    xchacha20poly1305: { seal: crypto.xchacha20poly1305Seal, open: crypto.xchacha20poly1305Open },
    aes256gcm: { seal: crypto.aes256gcmSeal, open: crypto.aes256gcmOpen },
  };

  test.each(vectors.aead)('$cipher: $from', (vector) => {
    const { seal, open } = ciphers[vector.cipher as keyof typeof ciphers];
    const [key, nonce, associated] = [bytes(vector.key), bytes(vector.nonce), bytes(vector.associated)];
    const sealed = bytes(vector.sealed);
    expect(hex(seal(key, nonce, bytes(vector.plain), associated))).toBe(vector.sealed);
    expect(hex(open(key, nonce, sealed, associated))).toBe(vector.plain);

    expect(() => open(key, nonce, spoil(vector.sealed, -1), associated)).toThrow();
    expect(() => open(key, nonce, spoil(vector.sealed, 0), associated)).toThrow();
    expect(() => open(spoil(vector.key, 0), nonce, sealed, associated)).toThrow();
    expect(() => open(key, spoil(vector.nonce, -1), sealed, associated)).toThrow();
    expect(() => open(key, nonce, sealed, utf8ToBytes('other'))).toThrow();
    expect(() => open(key, nonce, sealed.subarray(0, -1), associated)).toThrow();
    expect(() => open(key, nonce, sealed.subarray(0, 15), associated)).toThrow();
    expect(() => seal(key.subarray(1), nonce, sealed, associated)).toThrow();
    expect(() => seal(key, nonce.subarray(1), sealed, associated)).toThrow();
  });

  test('keys of a wrong length are refused', () => {
    const { secretKey, publicKey } = crypto.x25519KeyPair();
    expect(() => crypto.x25519SharedSecret(secretKey.subarray(1), publicKey)).toThrow();
    expect(() => crypto.x25519SharedSecret(secretKey, publicKey.subarray(1))).toThrow();
    expect(() => crypto.ed25519Sign(publicKey, secretKey.subarray(1))).toThrow();
  });

  test('texts and bytes turn into each other unharmed', () => {
    const all = Uint8Array.from({ length: 70_000 }, (_value, index) => index % 256);
    const same = (other: Uint8Array) => other.length === all.length && other.every((byte, at) => byte === all[at]);
    expect(same(crypto.hexToBytes(crypto.bytesToHex(all)))).toBe(true);
    expect(same(crypto.base64ToBytes(crypto.bytesToBase64(all)))).toBe(true);
    expect(crypto.bytesToBase64(utf8ToBytes('ab'))).toBe('YWI=');
    expect(crypto.bytesToHex(all.subarray(10, 13))).toBe('0a0b0c');
    const text = '\ufeffสวัสดี, até logo 👋';
    expect(crypto.bytesToUtf8(utf8ToBytes(text))).toBe(text);
    for (const broken of ['abc', 'zz', 'é0']) expect(() => crypto.hexToBytes(broken)).toThrow();
    for (const broken of ['YW', 'YW*=', 'Y===']) expect(() => crypto.base64ToBytes(broken)).toThrow();
  });
});
