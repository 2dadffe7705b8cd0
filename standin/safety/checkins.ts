import { randomUUID } from 'node:crypto';
import { fields, numberField } from '../body.ts';
import { iso, MINUTE } from '../clock.ts';
import { type Call, type Routes, refuse } from '../http.ts';
import type { Person } from '../people.ts';
import type { World } from '../world.ts';
import type { Alarm, Alarms, Whereabouts } from './alarms.ts';

/** How long after its end a check-in can still be extended or ended. */
const GRACE = 5 * MINUTE;
const NUDGE_BEFORE = 5 * MINUTE;

interface Checkin extends Whereabouts {
  id: string;
  owner: Person;
  state: 'running' | 'expired' | 'ended';
  startedAt: number;
  dueAt: number;
  /** Absent once the nudge has gone out. */
  nudgeAt?: number;
  expiredAt?: number;
  /** The alarm that its running out has raised. */
  alarm?: Alarm;
}

export class Checkins {
  private checkins: Checkin[] = [];

  constructor(
    private readonly world: World,
    private readonly alarms: Alarms,
  ) {}

  reset() {
    this.checkins = [];
  }

  /** The check-in that a person is in: running, or run out a moment ago. */
  current(ownerId: string): Checkin | undefined {
    return this.checkins.findLast(({ owner, state }) => owner.id === ownerId && state !== 'ended');
  }

  tick() {
    const now = this.world.clock.now();
    for (const checkin of this.checkins) {
      if (checkin.state === 'running' && checkin.dueAt <= now) this.expire(checkin, now);
      if (checkin.state === 'expired' && now - (checkin.expiredAt ?? 0) >= GRACE) checkin.state = 'ended';
      if (checkin.state === 'running' && checkin.nudgeAt && checkin.nudgeAt <= now) {
        checkin.nudgeAt = undefined;
        this.world.push(checkin.owner.id, { type: 'nudge', session_id: checkin.id, due_at: iso(checkin.dueAt) });
      }
    }
  }

  routes(): Routes {
    const { clock, tokens } = this.world;
    return {
      'POST /checkin/sessions': (call) => {
        const owner = tokens.requireUser(call);
        const minutes = wholeMinutes(call, 5, 720);
        const whereabouts = {
          client_label: shortText(call, 'client_label', 120),
          address: shortText(call, 'address', 300),
        };
        const current = this.current(owner.id);
        if (current?.state === 'running') refuse(409, 'ALREADY_RUNNING', 'You already have a check-in running.');
        if (current) current.state = 'ended';

        const now = clock.now();
        const checkin: Checkin = {
          id: randomUUID(),
          owner,
          state: 'running',
          startedAt: now,
          dueAt: now,
          ...whereabouts,
        };
        this.checkins.push(checkin);
        return this.runUntil(checkin, now + minutes * MINUTE);
      },

      'GET /checkin/sessions/current': (call) => {
        const current = this.current(tokens.requireUser(call).id);
        return { session: current ? this.record(current) : null };
      },

      'POST /checkin/sessions/:id/extend': (call) => {
        const checkin = this.own(call);
        const minutes = wholeMinutes(call, 1, 720);
        if (checkin.state === 'ended') refuse(410, 'CHECKIN_ENDED', 'This check-in has ended.');
        return this.runUntil(checkin, Math.max(checkin.dueAt, clock.now()) + minutes * MINUTE);
      },

      'POST /checkin/sessions/:id/safe': (call) => {
        const checkin = this.own(call);
        if (checkin.state === 'ended') return;
        checkin.state = 'ended';
        this.callOff(checkin);
      },
    };
  }

  private expire(checkin: Checkin, now: number) {
    checkin.state = 'expired';
    checkin.expiredAt = now;
    const { alarm, isNew } = this.alarms.raise(checkin.owner);
    if (isNew) checkin.alarm = alarm;
  }

  private runUntil(checkin: Checkin, dueAt: number) {
    const now = this.world.clock.now();
    checkin.state = 'running';
    checkin.dueAt = dueAt;
    checkin.nudgeAt = dueAt - Math.min(NUDGE_BEFORE, (dueAt - now) / 2);
    this.callOff(checkin);
    return this.record(checkin);
  }

  /** Ends the alarm that this check-in has raised by itself, never one that she raised by hand. */
  private callOff(checkin: Checkin) {
    if (checkin.alarm) this.alarms.standDown(checkin.alarm);
    checkin.alarm = undefined;
  }

  private own(call: Call) {
    const me = this.world.tokens.requireUser(call);
    const checkin = this.checkins.find(({ id }) => id === call.params.id);
    return checkin?.owner === me ? checkin : refuse(404, 'NOT_FOUND', 'There is no such check-in.');
  }

  private record({ id, state, client_label, address, startedAt, dueAt }: Checkin) {
    return {
      id,
      state,
      client_label,
      address,
      started_at: iso(startedAt),
      due_at: iso(dueAt),
      now: iso(this.world.clock.now()),
    };
  }
}

function wholeMinutes(call: Call, least: number, most: number) {
  const minutes = numberField(call, 'minutes', least, most);
  return Number.isInteger(minutes) ? minutes : refuse(400, 'VALIDATION_ERROR', '"minutes" must be a whole number.');
}

/** A text that may be empty. */
function shortText(call: Call, name: string, longest: number) {
  const value = fields(call)[name];
  if (typeof value === 'string' && value.length <= longest) return value;
  return refuse(400, 'VALIDATION_ERROR', `"${name}" must be a text of at most ${longest} characters.`);
}
