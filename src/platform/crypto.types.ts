export interface KeyPair {
  secretKey: Uint8Array;
  publicKey: Uint8Array;
}
