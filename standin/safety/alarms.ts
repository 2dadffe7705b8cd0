import { randomUUID } from 'node:crypto';
import { choiceField, fields } from '../body.ts';
import { iso, MINUTE } from '../clock.ts';
import { type Call, type Routes, refuse } from '../http.ts';
import type { Person } from '../people.ts';
import type { PushData } from '../push.ts';
import type { World } from '../world.ts';
import type { Circle } from './circle.ts';

const ANSWERS = ['calling', 'going', 'safe'] as const;
/** So many members must say that the owner is safe before the alarm ends without her. */
const SAFE_ANSWERS_NEEDED = 2;
const UNANSWERED_AFTER = 30 * MINUTE;
/** How long the owner is still shown that her alarm got no answer. */
const REMEMBERED_FOR = 60 * MINUTE;

interface Recipient {
  member: Person;
  pushed: boolean;
  response?: (typeof ANSWERS)[number];
  deliveredAt?: number;
  seenAt?: number;
  checkedSafeAt?: number;
}

/** Where she is and with whom, as she wrote it down for her check-in. */
export interface Whereabouts {
  address: string;
  client_label: string;
}

export interface Alarm {
  id: string;
  owner: Person;
  state: 'active' | 'stood_down' | 'timed_out';
  whereabouts?: Whereabouts;
  raisedAt: number;
  /** When it last went out. */
  calledAt: number;
  reachableAtRaise: number;
  recipients: Recipient[];
}

export class Alarms {
  private alarms: Alarm[] = [];

  constructor(
    private readonly world: World,
    private readonly circle: Circle,
    private readonly whereaboutsOf: (ownerId: string) => Whereabouts | undefined,
  ) {}

  reset() {
    this.alarms = [];
  }

  /** Raises an alarm. While one is active there is no second: it is sent again to those who have not answered. */
  raise(owner: Person): { alarm: Alarm; isNew: boolean } {
    const now = this.world.clock.now();
    const whereabouts = this.whereaboutsOf(owner.id);
    const current = this.alarms.find((alarm) => alarm.owner === owner && alarm.state === 'active');
    if (current) {
      current.whereabouts = whereabouts ?? current.whereabouts;
      current.calledAt = now;
      for (const recipient of current.recipients) recipient.pushed = recipient.response !== undefined;
      this.pushOut(current);
      return { alarm: current, isNew: false };
    }
    const members = this.circle.trustedBy(owner.id);
    const alarm: Alarm = {
      id: randomUUID(),
      owner,
      state: 'active',
      whereabouts,
      raisedAt: now,
      calledAt: now,
      reachableAtRaise: members.filter(({ id }) => this.world.phones.reaches(id)).length,
      recipients: members.map((member) => ({ member, pushed: false })),
    };
    this.alarms.push(alarm);
    this.pushOut(alarm);
    return { alarm, isNew: true };
  }

  standDown(alarm: Alarm) {
    if (alarm.state === 'stood_down') return;
    alarm.state = 'stood_down';
    this.tellMembers(alarm, { stood_down: '1' });
    this.tellOwner(alarm);
  }

  tick() {
    const now = this.world.clock.now();
    for (const alarm of this.alarms.filter(({ state }) => state === 'active')) {
      this.pushOut(alarm);
      const answered = alarm.recipients.some(({ response }) => response);
      if (answered || now - alarm.calledAt < UNANSWERED_AFTER) continue;
      alarm.state = 'timed_out';
      this.tellOwner(alarm);
    }
  }

  routes(): Routes {
    const { clock, tokens } = this.world;
    const shown = (alarm: Alarm | undefined) => ({ alarm: alarm ? this.record(alarm) : null });
    const latest = (fits: (alarm: Alarm) => boolean) => shown(this.alarms.findLast(fits));

    return {
      'POST /alarms': (call) => {
        const owner = tokens.requireUser(call);
        // Only has to be there: the address always comes from the check-in that is running.
        if (fields(call).session_id === undefined) refuse(400, 'VALIDATION_ERROR', '"session_id" is missing.');
        return shown(this.raise(owner).alarm);
      },

      'GET /alarms/current': (call) => {
        const me = tokens.requireUser(call);
        const unanswered = ({ state, calledAt }: Alarm) =>
          state === 'timed_out' && clock.now() - calledAt < REMEMBERED_FOR;
        return latest((alarm) => alarm.owner === me && (alarm.state === 'active' || unanswered(alarm)));
      },

      'GET /alarms/incoming': (call) => {
        const me = tokens.requireUser(call);
        return latest(({ state, recipients }) => state === 'active' && recipients.some(({ member }) => member === me));
      },

      'GET /alarms/:id': (call) => {
        const me = tokens.requireUser(call);
        const alarm = this.find(call);
        const mayRead = alarm.owner === me || alarm.recipients.some(({ member }) => member === me);
        return mayRead ? shown(alarm) : notFound();
      },

      'POST /alarms/:id/ack': (call) => {
        const { alarm, recipient } = this.received(call);
        this.delivered(alarm, recipient);
      },

      'POST /alarms/:id/seen': (call) => {
        const { alarm, recipient } = this.received(call);
        this.delivered(alarm, recipient);
        if (recipient.seenAt) return;
        recipient.seenAt = clock.now();
        this.tellOwner(alarm);
      },

      'POST /alarms/:id/respond': (call) => {
        const { alarm, recipient } = this.received(call);
        this.respond(alarm, recipient, choiceField(call, 'response', ANSWERS));
      },

      'POST /alarms/:id/stand-down': (call) => {
        const me = tokens.requireUser(call);
        const alarm = this.find(call);
        if (alarm.owner !== me) return notFound();
        this.standDown(alarm);
      },
    };
  }

  private respond(alarm: Alarm, recipient: Recipient, response: NonNullable<Recipient['response']>) {
    if (alarm.state === 'stood_down') {
      // "Safe" changes nothing then. Every other answer is refused, so that the member learns that the alarm is over.
      if (response !== 'safe') refuse(409, 'ALARM_ENDED', 'This alarm has been stood down.');
      return;
    }
    recipient.response = response;
    // Another answer takes an earlier "safe" back.
    recipient.checkedSafeAt = response === 'safe' ? this.world.clock.now() : undefined;
    alarm.state = 'active';
    const safe = alarm.recipients.filter(({ checkedSafeAt }) => checkedSafeAt).length;
    if (safe >= SAFE_ANSWERS_NEEDED) return this.standDown(alarm);
    this.tellMembers(alarm);
    this.tellOwner(alarm);
  }

  /** Pushes the alarm to the members who can be reached and have not had it yet. */
  private pushOut(alarm: Alarm) {
    for (const recipient of alarm.recipients) {
      if (recipient.pushed || !this.world.phones.reaches(recipient.member.id)) continue;
      recipient.pushed = true;
      this.world.push(recipient.member.id, { type: 'alarm', ...names(alarm) }, () => this.delivered(alarm, recipient));
    }
  }

  private delivered(alarm: Alarm, recipient: Recipient) {
    if (recipient.deliveredAt) return;
    recipient.deliveredAt = this.world.clock.now();
    this.tellOwner(alarm);
  }

  private tellOwner(alarm: Alarm) {
    this.world.push(alarm.owner.id, { type: 'alarm_update', ...names(alarm) });
  }

  private tellMembers(alarm: Alarm, more: PushData = {}) {
    for (const { member } of alarm.recipients)
      this.world.push(member.id, { type: 'alarm_update', ...names(alarm), ...more });
  }

  private find(call: Call) {
    return this.alarms.find(({ id }) => id === call.params.id) ?? notFound();
  }

  private received(call: Call) {
    const me = this.world.tokens.requireUser(call);
    const alarm = this.find(call);
    const recipient = alarm.recipients.find(({ member }) => member === me);
    return recipient ? { alarm, recipient } : notFound();
  }

  private record({ id, state, owner, whereabouts, reachableAtRaise, raisedAt, recipients }: Alarm) {
    return {
      id,
      state,
      owner_name: owner.workingName,
      address: whereabouts?.address ?? null,
      client_label: whereabouts?.client_label ?? null,
      call_number: this.circle.callNumber(owner.id),
      reachable_at_raise: reachableAtRaise,
      raised_at: iso(raisedAt),
      now: iso(this.world.clock.now()),
      recipients: recipients.map(({ member, response, checkedSafeAt, seenAt, deliveredAt }) => ({
        member_id: member.id,
        member_name: member.workingName,
        response: response ?? null,
        checked_safe_at: checkedSafeAt && iso(checkedSafeAt),
        seen_at: seenAt && iso(seenAt),
        delivered_at: deliveredAt && iso(deliveredAt),
        reachable: this.world.phones.reaches(member.id),
      })),
    };
  }
}

const names = ({ id, owner }: Alarm): PushData => ({ alarm_id: id, owner_name: owner.workingName });
const notFound = (): never => refuse(404, 'NOT_FOUND', 'There is no such alarm.');
