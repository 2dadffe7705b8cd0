/*
 * Keeps the signed-in sessions in memory, and issues and checks their tokens. An access token is a
 * signed JWT that names its session and generation; a refresh token is a random string stored on
 * the session. `refresh` replaces the refresh token and raises the generation, and
 * `requireSession` accepts an access token only while its session is in the map, so deleting a
 * session cuts off both kinds at once.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto';
import { type Clock, DAY } from './clock.ts';
import { type Call, refuse } from './http.ts';
import type { People, Person } from './people.ts';

const ACCESS_LIFE = 30 * DAY;
const REFRESH_LIFE = 180 * DAY;

/** One signed-in phone. */
export interface Session {
  id: string;
  userId: string;
  device?: { id: string; label: string };
  pushToken?: string;
  lastActive: number;
  refreshToken: string;
  refreshUntil: number;
  /** The refresh token before this one: good until its successor was seen in use, since an answer can get lost. */
  previousRefreshToken?: string;
  /** Counts the access tokens handed out; those below `validFrom` have ended early. */
  generation: number;
  validFrom: number;
}

export interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

/**
 * `iat` and `exp` are in seconds, as JWT has them, while the clock and the session's times are in
 * milliseconds.
 */
interface Claims {
  sub: string;
  sid: string;
  gen: number;
  iat: number;
  exp: number;
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const newRefreshToken = () => randomBytes(32).toString('base64url');

export class Tokens {
  /**
   * Made per instance and kept by `reset`: a token from before a reset still has a good signature,
   * but its session is gone.
   */
  private key = randomBytes(32);
  private sessions = new Map<string, Session>();

  constructor(
    private readonly clock: Clock,
    private readonly people: People,
  ) {}

  signIn(userId: string): TokenPair {
    return this.pair(this.open(userId));
  }

  open(userId: string): Session {
    const session: Session = {
      id: randomUUID(),
      userId,
      lastActive: this.clock.now(),
      refreshToken: newRefreshToken(),
      refreshUntil: this.clock.now() + REFRESH_LIFE,
      generation: 0,
      validFrom: 0,
    };
    this.sessions.set(session.id, session);
    return session;
  }

  /** Swaps a refresh token for a new pair. */
  refresh(refreshToken: string, deviceId?: string): TokenPair & { userId: string } {
    const session = this.byRefreshToken(refreshToken);
    // A session without a device takes any `deviceId`; once one is bound, a missing id fails as
    // well.
    const otherPhone = session?.device !== undefined && session.device.id !== deviceId;
    if (!session || otherPhone || session.refreshUntil <= this.clock.now()) {
      return refuse(401, 'REFRESH_TOKEN_INVALID', 'Please sign in again.');
    }
    // Say the phone sends A and the answer with B gets lost: A comes again, is found as the
    // previous token and yields C. From then on A and C work, and B doesn't.
    session.previousRefreshToken = refreshToken;
    session.refreshToken = newRefreshToken();
    session.refreshUntil = this.clock.now() + REFRESH_LIFE;
    session.generation += 1;
    return { ...this.pair(session), userId: session.userId };
  }

  /** The session that a call's bearer token belongs to; refuses 401 without a good one. */
  requireSession(call: Call): Session {
    const token = /^Bearer (.+)$/i.exec(call.headers.authorization ?? '')?.[1];
    const claims = token && this.read(token);
    if (!claims) return refuse(401, 'UNAUTHORIZED', 'Please sign in.');
    const session = this.sessions.get(claims.sid);
    if (!session) return refuse(401, 'SESSION_INVALID', 'You have been signed out.');
    if (claims.exp * 1000 <= this.clock.now() || claims.gen < session.validFrom) {
      return refuse(401, 'TOKEN_EXPIRED', 'Your session has expired.');
    }
    // A call with the newest generation shows that the phone got the latest pair, so the older
    // refresh token can go. An access token of an earlier generation doesn't show that, and leaves
    // it in place.
    if (claims.gen === session.generation) session.previousRefreshToken = undefined;
    session.lastActive = this.clock.now();
    return session;
  }

  requireUser(call: Call): Person {
    const session = this.requireSession(call);
    return this.people.byId(session.userId) ?? refuse(401, 'SESSION_INVALID', 'You have been signed out.');
  }

  /** Ties a session to its phone. A phone has one session per person: an earlier one ends. */
  bindDevice(session: Session, device: { id: string; label: string }) {
    for (const other of this.sessionsOf(session.userId)) {
      if (other !== session && other.device?.id === device.id) this.end(other.id);
    }
    session.device = device;
  }

  /** A phone's push token belongs to whoever signed in on it last. */
  bindPushToken(session: Session, pushToken: string) {
    // Covers the sessions of all people, this one included, so the new value has to be set after
    // the loop.
    for (const other of this.sessions.values()) {
      if (other.pushToken === pushToken) other.pushToken = undefined;
    }
    session.pushToken = pushToken;
  }

  sessionsOf(userId: string) {
    return [...this.sessions.values()].filter((session) => session.userId === userId);
  }

  end(sessionId: string) {
    this.sessions.delete(sessionId);
  }

  endByRefreshToken(refreshToken: string) {
    const session = this.byRefreshToken(refreshToken);
    if (session) this.end(session.id);
  }

  endAll(userId: string) {
    for (const session of this.sessionsOf(userId)) this.end(session.id);
  }

  /** Ends a person's access tokens now; their refresh tokens stay good. */
  expireAccess(userId: string) {
    // With generation 3 this sets 4: access tokens of generations 0 to 3 are refused, and the next
    // refresh raises the generation to 4, whose token passes.
    for (const session of this.sessionsOf(userId)) session.validFrom = session.generation + 1;
  }

  reset() {
    this.sessions.clear();
  }

  private byRefreshToken(token: string) {
    return [...this.sessions.values()].find(
      (session) => session.refreshToken === token || session.previousRefreshToken === token,
    );
  }

  private pair(session: Session): TokenPair {
    const iat = Math.floor(this.clock.now() / 1000);
    const claims: Claims = {
      sub: session.userId,
      sid: session.id,
      gen: session.generation,
      iat,
      exp: iat + ACCESS_LIFE / 1000,
    };
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
    return {
      accessToken: `${content}.${this.sign(content).toString('base64url')}`,
      refreshToken: session.refreshToken,
    };
  }

  private sign(content: string) {
    return createHmac('sha256', this.key).update(content).digest();
  }

  private read(token: string): Claims | undefined {
    const end = token.lastIndexOf('.');
    const signature = Buffer.from(token.slice(end + 1), 'base64url');
    const expected = this.sign(token.slice(0, end));
    // `timingSafeEqual` throws on buffers of different length, so the lengths are compared first.
    if (signature.length !== expected.length || !timingSafeEqual(signature, expected)) return undefined;
    // Only reached with a matching signature, so the payload is one that `pair` encoded. Expiry is
    // left to `requireSession`.
    return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()) as Claims;
  }
}
