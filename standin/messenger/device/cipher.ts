import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';

// The messenger's encryption between two devices, written apart from the app's own: so each tests the other.

const derive = (key: Uint8Array, label: Uint8Array, length = 32) =>
  hkdf(sha256, key, new Uint8Array(32), label, length);
const label = (name: string) => utf8ToBytes(`Kestrava-Messages-E2E-v1|${name}`);

interface KeyPair {
  secretKey: Uint8Array;
  publicKey: Uint8Array;
}

export interface Header {
  idSign: string;
  idDh: string;
  ek: string;
  opkId: number | null;
}

export interface Message {
  v: 1;
  from: string;
  n: number;
  nonce: string;
  ct: string;
  x3dh?: Header;
  fromDevice?: string;
  srcDevice?: string;
}

/** The public keys of a device as the back end gives them out. */
export interface Bundle {
  identityKey: string;
  signedPreKey: string;
  oneTimePreKey?: string;
}

/** Two chains of keys, one for each direction. */
export class Session {
  private received = 0;
  private sent = 0;
  private readonly skipped = new Map<number, Uint8Array>();
  private sending: Uint8Array;
  private receiving: Uint8Array;

  constructor(secrets: Uint8Array[], own: string, peer: string) {
    const root = derive(concatBytes(...secrets), label('root'));
    const chains = [derive(root, label('chain-0')), derive(root, label('chain-1'))] as const;
    [this.sending, this.receiving] = own < peer ? chains : [chains[1], chains[0]];
  }

  encrypt(from: string, text: string): Message {
    const key = derive(this.sending, label('mk'));
    this.sending = derive(this.sending, label('ck'));
    const nonce = randomBytes(24);
    const ct = xchacha20poly1305(key, nonce).encrypt(utf8ToBytes(text));
    return { v: 1, from, n: this.sent++, nonce: bytesToHex(nonce), ct: bytesToHex(ct) };
  }

  /** Undefined when the message belongs to another session, or was opened before. */
  decrypt({ n, nonce, ct }: Message): string | undefined {
    const passed = new Map<number, Uint8Array>();
    let chain = this.receiving;
    for (let at = this.received; at <= n; at += 1) {
      passed.set(at, derive(chain, label('mk')));
      chain = derive(chain, label('ck'));
    }
    const key = this.skipped.get(n) ?? passed.get(n);
    if (!key) return undefined;
    try {
      const plain = xchacha20poly1305(key, hexToBytes(nonce)).decrypt(hexToBytes(ct));
      for (const [at, skipped] of passed) this.skipped.set(at, skipped);
      this.skipped.delete(n);
      this.received = Math.max(this.received, n + 1);
      this.receiving = chain;
      return new TextDecoder().decode(plain);
    } catch {
      return undefined;
    }
  }
}

/** The long-term keys of one device. */
export class Identity {
  private readonly sign: KeyPair = ed25519.keygen();
  private readonly dh: KeyPair = x25519.keygen();
  private readonly spk: KeyPair = x25519.keygen();
  private readonly oneTimeKeys = Array.from({ length: 20 }, (): KeyPair => x25519.keygen());

  get signer() {
    return bytesToHex(this.sign.publicKey);
  }

  get identityKey() {
    return JSON.stringify({ idSign: this.signer, idDh: bytesToHex(this.dh.publicKey) });
  }

  bundle() {
    const sig = ed25519.sign(concatBytes(this.dh.publicKey, this.spk.publicKey), this.sign.secretKey);
    return {
      identityKey: this.identityKey,
      signedPreKey: JSON.stringify({ spk: bytesToHex(this.spk.publicKey), sig: bytesToHex(sig) }),
      oneTimePreKeys: this.oneTimeKeys.map(({ publicKey }, id) => JSON.stringify({ id, pub: bytesToHex(publicKey) })),
    };
  }

  begin(own: string, peer: string, { identityKey, signedPreKey, oneTimePreKey }: Bundle) {
    const ephemeral: KeyPair = x25519.keygen();
    const spk = hexToBytes(JSON.parse(signedPreKey).spk);
    const oneTime = oneTimePreKey ? JSON.parse(oneTimePreKey) : undefined;
    const secrets = [
      x25519.getSharedSecret(this.dh.secretKey, spk),
      x25519.getSharedSecret(ephemeral.secretKey, hexToBytes(JSON.parse(identityKey).idDh)),
      x25519.getSharedSecret(ephemeral.secretKey, spk),
      ...(oneTime ? [x25519.getSharedSecret(ephemeral.secretKey, hexToBytes(oneTime.pub))] : []),
    ];
    const ek = bytesToHex(ephemeral.publicKey);
    const header: Header = { ...JSON.parse(this.identityKey), ek, opkId: oneTime?.id ?? null };
    return { session: new Session(secrets, own, peer), header };
  }

  answer(own: string, peer: string, { idDh, ek, opkId }: Header) {
    const ephemeral = hexToBytes(ek);
    const oneTime = opkId === null ? undefined : this.oneTimeKeys[opkId];
    const secrets = [
      x25519.getSharedSecret(this.spk.secretKey, hexToBytes(idDh)),
      x25519.getSharedSecret(this.dh.secretKey, ephemeral),
      x25519.getSharedSecret(this.spk.secretKey, ephemeral),
      ...(oneTime ? [x25519.getSharedSecret(oneTime.secretKey, ephemeral)] : []),
    ];
    return new Session(secrets, own, peer);
  }
}

export function isCertified(anchor: string, device: string, cert = ''): boolean {
  try {
    const message = concatBytes(
      utf8ToBytes('Kestrava-Messages-device-cert-v1|'),
      hexToBytes(anchor),
      hexToBytes(device),
    );
    return ed25519.verify(hexToBytes(cert), message, hexToBytes(anchor));
  } catch {
    return false;
  }
}

/** Six digits that both devices show, for the three minutes around a time. */
export function linkCode(one: string, other: string, now: number): string {
  const window = new DataView(new ArrayBuffer(8));
  window.setBigUint64(0, BigInt(Math.floor(now / 180000)), true);
  const keys = [one, other].sort().map(hexToBytes);
  const info = concatBytes(utf8ToBytes('Kestrava-Messages-link-code-v1'), new Uint8Array(window.buffer));
  const bytes = derive(concatBytes(...keys), info, 4);
  const number = new DataView(bytes.buffer, bytes.byteOffset).getUint32(0);
  return String(number % 1_000_000).padStart(6, '0');
}
