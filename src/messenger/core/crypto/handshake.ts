// The X3DH key agreement (M. Marlinspike and T. Perrin, 2016), from which this differs as follows:
// - An identity has one key for signing (Ed25519) and one for the agreement (X25519), where X3DH uses the same for both.
//   The signature of the signed pre-key covers the identity's X25519 key, too: it ties the three together.
// - The secrets go into HKDF-SHA256 without the 32 leading bytes of X3DH, and under labels of this messenger.
// - The two identities are not bound into the first message. The sender check compares them instead.
// - The signed pre-key is never replaced: a first message without a one-time key has no forward secrecy.

import {
  bytesToHex,
  ed25519Verify,
  hexToBytes,
  randomBytes,
  utf8ToBytes,
  x25519PublicKey,
  x25519SharedSecret,
} from '#/platform/crypto';
import type { FetchedBundle, PublishedBundle } from '../rest';
import { derive, joinBytes, keyBytes } from './derive';

/** Both halves as lowercase hexadecimal text. */
interface HexKeyPair {
  priv: string;
  pub: string;
}

/** The long-term keys of one account on this install. */
export interface Identity {
  /** Ed25519. */
  idSign: HexKeyPair;
  /** X25519, as are the pre-keys. */
  idDh: HexKeyPair;
  spk: HexKeyPair;
  /** By `idSign`, over the public halves of `idDh` and `spk`: it ties the three together. */
  spkSig: string;
  opks: (HexKeyPair & { id: number })[];
  nextOpkId: number;
}

export interface PeerBundle {
  idSignPub: string;
  idDhPub: string;
  spkPub: string;
  spkSig: string;
  opk?: { id: number; pub: string };
}

/** What the answering side needs to reach the same secret. It is not signed. */
export interface HandshakeHeader {
  idSign: string;
  idDh: string;
  ek: string;
  opkId: number | null;
}

/** The two message chains between two routes. Field names and order are those of stored records. */
export interface ChainSession {
  /** The peer's signing key, or its Diffie-Hellman key where nobody has signed the two together. */
  peerIdSignPub: string;
  sendCk: string;
  sendN: number;
  recvCk: string;
  recvN: number;
  skipped: Record<string, string>;
  /** The ephemeral key of the peer's handshake that this session answered: it is never answered again. */
  ek?: string;
}

export const ERR_MISSING_OPK = '[e2e] one-time prekey named by this header is not held; refusing a partial X3DH';
export const isMissingOpkError = (error: unknown) => error instanceof Error && error.message === ERR_MISSING_OPK;

const PROTOCOL = 'Kestrava-Messages-E2E-v1';
const ROOT_LABEL = utf8ToBytes(`${PROTOCOL}|root`);
const CHAIN_LABELS = [utf8ToBytes(`${PROTOCOL}|chain-0`), utf8ToBytes(`${PROTOCOL}|chain-1`)] as const;

const identityKeyText = ({ idSign, idDh }: Identity) => JSON.stringify({ idSign: idSign.pub, idDh: idDh.pub });

export function packBundle(identity: Identity): PublishedBundle {
  return {
    identityKey: identityKeyText(identity),
    signedPreKey: JSON.stringify({ spk: identity.spk.pub, sig: identity.spkSig }),
    oneTimePreKeys: identity.opks.map(({ id, pub }) => JSON.stringify({ id, pub })),
  };
}

export function unpackBundle(bundle: FetchedBundle): PeerBundle {
  const { idSign, idDh } = JSON.parse(bundle.identityKey);
  const { spk, sig } = JSON.parse(bundle.signedPreKey);
  const opk = bundle.oneTimePreKey ? JSON.parse(bundle.oneTimePreKey) : undefined;
  if (!ed25519Verify(hexToBytes(sig), joinBytes(keyBytes(idDh), keyBytes(spk)), keyBytes(idSign))) {
    throw new Error('[e2e] peer signed-prekey signature is invalid, refusing to start a session');
  }
  return { idSignPub: idSign, idDhPub: idDh, spkPub: spk, spkSig: sig, opk };
}

/** The ends of a route send on different chains: the one with the smaller id in text order on the first. */
export function chainsFromSecret(root: Uint8Array, ownRoute: string, peerRoute: string) {
  const [first, second] = CHAIN_LABELS.map((label) => bytesToHex(derive(root, label))) as [string, string];
  return ownRoute < peerRoute ? { sendCk: first, recvCk: second } : { sendCk: second, recvCk: first };
}

function newSession(peerIdSignPub: string, secrets: Uint8Array[], ownRoute: string, peerRoute: string): ChainSession {
  const { sendCk, recvCk } = chainsFromSecret(derive(joinBytes(...secrets), ROOT_LABEL), ownRoute, peerRoute);
  return { peerIdSignPub, sendCk, sendN: 0, recvCk, recvN: 0, skipped: {} };
}

const agree = (priv: string, pub: string) => x25519SharedSecret(hexToBytes(priv), keyBytes(pub));

export function initiate(identity: Identity, ownRoute: string, peerRoute: string, peer: PeerBundle) {
  const ephemeral = randomBytes(32);
  const ek = bytesToHex(x25519PublicKey(ephemeral));
  const secrets = [
    agree(identity.idDh.priv, peer.spkPub),
    x25519SharedSecret(ephemeral, keyBytes(peer.idDhPub)),
    x25519SharedSecret(ephemeral, keyBytes(peer.spkPub)),
  ];
  if (peer.opk) secrets.push(x25519SharedSecret(ephemeral, keyBytes(peer.opk.pub)));
  const header: HandshakeHeader = {
    idSign: identity.idSign.pub,
    idDh: identity.idDh.pub,
    ek,
    opkId: peer.opk?.id ?? null,
  };
  return { session: newSession(peer.idSignPub, secrets, ownRoute, peerRoute), header };
}

/** The one-time key that the header names stays held: it goes once a message has been opened with it. */
export function respond(
  identity: Identity,
  ownRoute: string,
  peerRoute: string,
  header: HandshakeHeader,
): ChainSession {
  keyBytes(header.idSign);
  const secrets = [
    agree(identity.spk.priv, header.idDh),
    agree(identity.idDh.priv, header.ek),
    agree(identity.spk.priv, header.ek),
  ];
  if (header.opkId !== null) {
    const opk = identity.opks.find(({ id }) => id === header.opkId);
    if (!opk) throw new Error(ERR_MISSING_OPK);
    secrets.push(agree(opk.priv, header.ek));
  }
  return { ...newSession(header.idSign, secrets, ownRoute, peerRoute), ek: header.ek };
}
