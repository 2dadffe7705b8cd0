import { ignoreEnvelope } from '../../envelope';
import type { CipherMessage } from '../chains';
import type { CryptoManager } from '../cryptoManager';
import { isMissingOpkError } from '../handshake';
import { errorText } from './diagnostics';
import { hadEntry } from './pins';
import type { InboundResult } from './receive';
import type { Route } from './routes';
import { encOne, freshBundle, readableSessions } from './sessions';

const reestablishPause = 15000;

/** What is left to do about a message that cannot be opened: begin anew, where that may help, and say so. */
export async function recover(
  m: CryptoManager,
  route: Route,
  message: CipherMessage,
  failure: unknown,
): Promise<InboundResult> {
  console.warn('[crypto] inbound could not be decrypted:', errorText(failure));
  const { from: peerId, fromDevice, srcDevice, x3dh: header } = message;
  const held = m.sessions.get(route.key);
  const noSession = held === undefined;
  const nothingOpenedYet = readableSessions(held).every(({ recvN }) => recvN === 0);
  const prePhone = m.freshIdentity && nothingOpenedYet;
  const forced = header !== undefined || noSession;
  const ping = await maybeReestablish(m, route, peerId, fromDevice, forced).catch(() => undefined);

  const about = { route: fromDevice ? 'device' : 'legacy', hadX3dh: header !== undefined };
  const reestablished = ping !== undefined;
  if (isMissingOpkError(failure)) {
    m.report('missing_opk', { ...about, opkFound: false, reestablished });
  } else {
    const hadOpk = header !== undefined && header.opkId !== null;
    const found = { hadOpk, opkFound: hadOpk, noSession, reestablished, err: errorText(failure) };
    m.report('decrypt_failed', { ...about, ...found });
  }

  const record = m.sessions.get(route.key);
  if (!ping && record) record.remintRequested = true;
  const result = { peerId, undecryptable: true, prePhone } as const;
  return ping ? { ...result, ping, pingDevice: srcDevice ?? fromDevice } : result;
}

/** Begins a new session where the held one keeps failing. Gives the message that brings the handshake to the peer. */
async function maybeReestablish(
  m: CryptoManager,
  route: Route,
  user: string,
  device?: string,
  forced = false,
): Promise<string | undefined> {
  const failures = (m.failures.get(route.key) ?? 0) + 1;
  m.failures.set(route.key, failures);
  if (!forced && failures < 2) return undefined;
  const now = m.clock.now();
  if (now - (m.lastReestablish.get(route.key) ?? 0) < reestablishPause) return undefined;
  m.lastReestablish.set(route.key, now);
  if (!device && user !== m.myUserId && hadEntry(m, user)) return undefined;

  const bundle = await freshBundle(m, user, device);
  if (!bundle) return undefined;
  const { session, header } = m.engine.initiate(route.own, route.peer, bundle);
  const held = m.sessions.get(route.key);
  const before = { prevS: held?.s, opened: held?.opened };
  const record = { s: session, outHeader: header, established: false, lastMintAt: now, ...before };
  m.sessions.set(route.key, record);
  const ping = encOne(m, record, device, ignoreEnvelope());
  await m.persistSessions();
  console.warn('[crypto] re-establishing a stale session (self-heal)');
  m.tellReestablished(user);
  return ping;
}
