import type { CipherMessage } from '../chains';
import type { CryptoManager } from '../cryptoManager';
import { type HandshakeHeader, unpackBundle } from '../handshake';
import { checkSender } from './pins';
import { type DeviceEntry, isAnchor, peerList, vouches } from './registry';
import type { Route } from './routes';

/** Whether the header's two identity keys belong to one another, as far as the sender's keys are known. */
function keysBelongTogether(m: CryptoManager, user: string, list: DeviceEntry[] | null, header: HandshakeHeader) {
  const { idSign, idDh } = header;
  const own = idSign === m.engine.idSignPub() ? m.engine.packBundle() : undefined;
  const bundle = own ?? list?.find((entry) => entry.idSign === idSign);
  if (!bundle) return (m.pins.get(user)?.dh?.[idSign] ?? idDh) === idDh;
  try {
    return unpackBundle(bundle).idDhPub === idDh;
  } catch {
    return false;
  }
}

/** Own devices are those that this install certified, and those of the device that certified this install. */
function isOwnDevice(m: CryptoManager, list: DeviceEntry[] | null, key: string) {
  const own = m.engine.idSignPub();
  // Only the certificate that this install itself posted counts: a registry could hold any.
  const cert = m.pools?.cert;
  const certifier = cert && list?.find(({ idSign }) => m.checkCert(idSign, own, cert))?.idSign;
  const trusted = certifier ? [own, certifier] : [own];
  const listed = list?.filter((entry) => entry.idSign === key) ?? [];
  return key === own || listed.some((entry) => trusted.some((one) => vouches(m, one, entry)));
}

/** Whether a peer without device routes may go over to another key: not against the word of its first device. */
function legacyAccept(m: CryptoManager, list: DeviceEntry[] | null, key: string) {
  const anchor = list?.find(isAnchor);
  return !anchor || list?.some((entry) => entry.idSign === key && vouches(m, anchor.idSign, entry)) === true;
}

export interface Examined {
  /** Why the handshake is not answered. */
  refusal?: Error;
  /** The sender's key, when its pin does not vouch for it and nobody was told so yet. */
  unlisted?: string;
}

/** Judges who sends a handshake that was not answered yet. */
export async function examine(
  m: CryptoManager,
  route: Route,
  message: CipherMessage,
  header: HandshakeHeader,
  context?: object,
) {
  const { from, fromDevice } = message;
  const refused = (reason: string): Examined => ({ refusal: new Error(reason) });
  const list = await peerList(m, from);
  if (!keysBelongTogether(m, from, list, header)) return refused('handshake keys do not belong together');
  if (from === m.myUserId) {
    return isOwnDevice(m, list, header.idSign) ? {} : refused('handshake of a device that is not of this account');
  }
  const held = m.sessions.get(route.key)?.s.peerIdSignPub;
  if (held === header.idSign) return {};
  const unlisted = checkSender(m, from, header.idSign, list, context);
  if (held && !fromDevice && !legacyAccept(m, list, header.idSign)) {
    return refused('legacy-route device not trusted under the account anchor');
  }
  return { unlisted };
}
