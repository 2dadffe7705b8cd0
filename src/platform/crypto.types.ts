export interface KeyPair {
  secretKey: Uint8Array;
  publicKey: Uint8Array;
}

/** The 16 bytes of the tag follow the sealed bytes. */
export type Seal = (key: Uint8Array, nonce: Uint8Array, bytes: Uint8Array, associated?: Uint8Array) => Uint8Array;

/** Fails unless key, nonce, sealed bytes, tag and associated bytes all belong together. */
export type Open = (key: Uint8Array, nonce: Uint8Array, sealed: Uint8Array, associated?: Uint8Array) => Uint8Array;

/** What deriving a key with Argon2id costs. */
export interface Argon2Cost {
  /** Passes over the memory. */
  t: number;
  /** Memory in KiB. */
  m: number;
  /** Lanes. */
  p: number;
}
