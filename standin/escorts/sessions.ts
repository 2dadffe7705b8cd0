import { randomBytes } from 'node:crypto';
import { HOUR, SECOND } from '../clock.ts';
import { type Call, refuse } from '../http.ts';
import type { World } from '../world.ts';

const LIFE = HOUR / 2;

/** The sessions that were opened with a hand-off token. */
export class Sessions {
  private open = new Map<string, { userId: string; until: number }>();

  constructor(private readonly world: Pick<World, 'clock' | 'handoff'>) {}

  enter(handOffToken: unknown) {
    const userId = this.world.handoff.redeem(handOffToken, 'escorts');
    const sessionToken = randomBytes(24).toString('base64url');
    this.open.set(sessionToken, { userId, until: this.world.clock.now() + LIFE });
    return { sessionToken, expiresInSeconds: LIFE / SECOND };
  }

  /** The id of the member who calls. */
  caller({ headers }: Call): string {
    const session = this.open.get((headers.authorization ?? '').replace(/^Bearer /, ''));
    const isOpen = session && session.until > this.world.clock.now();
    return isOpen ? session.userId : refuse(401, 'SESSION_EXPIRED', 'Your session has expired.');
  }

  reset() {
    this.open.clear();
  }
}
