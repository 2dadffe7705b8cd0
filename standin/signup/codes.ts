import { randomInt } from 'node:crypto';
import { MINUTE } from '../clock.ts';
import type { World } from '../world.ts';

const LIFE = 10 * MINUTE;
const TRIES = 5;

/** The one-time codes of e-mails and text messages. They are printed in the log, and tests can read them. */
export class Codes {
  sent: { to: string; code: string }[] = [];
  private open = new Map<string, { code: string; until: number; triesLeft: number }>();

  constructor(private readonly world: World) {}

  /** A new code for a purpose puts an end to the one before it. */
  send(purpose: string, to: string) {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    this.open.set(purpose, { code, until: this.world.clock.now() + LIFE, triesLeft: TRIES });
    this.sent.push({ to, code });
    this.world.log(`Code for ${to}: ${code}`);
  }

  /** Whether it is the right code, which is used up by that. */
  redeem(purpose: string, code: string): boolean {
    const open = this.open.get(purpose);
    if (!open || open.until <= this.world.clock.now() || open.triesLeft === 0) return false;
    open.triesLeft -= 1;
    if (open.code !== code.trim()) return false;
    this.open.delete(purpose);
    return true;
  }

  reset() {
    this.sent = [];
    this.open.clear();
  }
}
