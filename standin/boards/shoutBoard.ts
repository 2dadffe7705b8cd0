import { randomUUID } from 'node:crypto';
import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, fields, numberField, optionalText, textField } from '../body.ts';
import { DAY, HOUR } from '../clock.ts';
import { Answer, type Call, refuse } from '../http.ts';
import { Moderator } from '../moderator.ts';
import { inventShouts, POSTERS, seedShouts } from './shoutSeed.ts';
import { LIFE, type Shout, TYPES } from './shouts.ts';
import { holdsPhoneNumber, repeatOf } from './texts.ts';

const TYPE_LABELS = { stay: 'Somewhere to stay', partner: 'Working partner', ask: 'Ask a question' };
const STATE_LABELS: Record<Shout['state'], string> = {
  live: 'Up now',
  waiting: 'Being read',
  rejected: 'Not put up',
  expired: 'Finished',
  taken_down: 'Taken down',
};

/** Short notices, read by a person; their answers go through the messenger. */
export const createShoutBoard: CreateBackEnd = (world) => {
  const { clock, people, tokens } = world;
  let shouts: Shout[] = [];
  let reports: { shoutId: string; reporterId: string; reason: string; note?: string }[] = [];

  const moderator = new Moderator<Shout>(
    clock,
    () => shouts.filter(({ state }) => state === 'waiting'),
    (shout, decision, reason) => {
      if (decision === 'approve') putUp(shout);
      if (decision === 'refuse') Object.assign(shout, { state: 'rejected', rejectionReason: reason });
    },
  );

  function putUp(shout: Shout) {
    shout.state = 'live';
    shout.expiresAt = clock.now() + LIFE;
  }

  /** The board can be read without an account. */
  const viewer = (call: Call) => (call.headers.authorization ? tokens.requireUser(call).id : undefined);

  const live = (id: string | undefined) => {
    const shout = shouts.find((one) => one.id === id) ?? refuse(404, 'NOT_FOUND', 'There is no such shout.');
    return shout.state === 'live' ? shout : refuse(410, 'GONE', 'This shout has come down.');
  };

  const own = (call: Call) => {
    const { id } = tokens.requireUser(call);
    const shout = shouts.find((one) => one.id === call.params.id);
    return shout?.posterId === id ? shout : refuse(404, 'NOT_FOUND', 'There is no such shout.');
  };

  function posterOf({ posterId }: Shout) {
    const person = people.byId(posterId);
    const member = POSTERS.find(({ id }) => id === posterId);
    return {
      name: person?.workingName ?? member?.name ?? 'A member',
      verified: person?.professional ?? member?.verified ?? false,
      area: member?.area,
      timeOnShout: member?.timeOnShout ?? 'New on Shout',
    };
  }

  const ofOwner = (shout: Shout) => {
    const { id, type, state, headline, note, offering, area, rejectionReason } = shout;
    return {
      id,
      type,
      typeLabel: TYPE_LABELS[type],
      state,
      displayState: STATE_LABELS[state],
      headline,
      note,
      offering,
      area,
      timeLeft: state === 'live' ? timeLeft(shout.expiresAt - clock.now()) : undefined,
      rejectionReason,
      canTakeDown: isOpen(shout),
    };
  };

  return {
    prefix: '/shout',
    reset() {
      moderator.reset();
      reports = [];
      shouts = seedShouts(clock.now());
    },
    tick() {
      moderator.read();
      for (const shout of shouts) if (shout.state === 'live' && shout.expiresAt <= clock.now()) shout.state = 'expired';
    },

    routes: {
      'GET /board': (call) => {
        const me = viewer(call);
        const up = shouts.filter(({ state }) => state === 'live').sort((a, b) => b.expiresAt - a.expiresAt);
        return {
          shouts: up.map((shout) => {
            const { id, type, headline, note, expiresAt, posterId } = shout;
            return { id, type, headline, body: note, expiresAt, isOwn: posterId === me, poster: posterOf(shout) };
          }),
        };
      },

      'GET /post/:id': (call) => {
        const me = viewer(call);
        const shout = live(call.params.id);
        const { id, type, headline, note, area, expiresAt, posterId } = shout;
        return { id, type, headline, note, area, expiresAt, isOwn: posterId === me, poster: posterOf(shout) };
      },

      'GET /answer-target/:id': (call) => {
        const me = tokens.requireUser(call).id;
        const { posterId, type, headline } = live(call.params.id);
        const handle = world.messengerHandleOf(posterId);
        const isOwn = posterId === me;
        return {
          canAnswer: !isOwn && handle !== undefined,
          isOwn,
          peer: handle && !isOwn ? { id: posterId, handle } : undefined,
          typeLabel: TYPE_LABELS[type],
          headline,
        };
      },

      'GET /card/:id': (call) => {
        tokens.requireUser(call);
        const shout = shouts.find(({ id }) => id === call.params.id);
        if (shout?.state !== 'live' && shout?.state !== 'expired') {
          return { status: 'removed', typeLabel: '', headline: '' };
        }
        return { status: shout.state, typeLabel: TYPE_LABELS[shout.type], headline: shout.headline };
      },

      'POST /report/:id': (call) => {
        const reporterId = tokens.requireUser(call).id;
        const { id: shoutId, posterId } = live(call.params.id);
        if (posterId === reporterId) refuse(422, 'OWN_SHOUT', 'This is your own shout.');
        reports.push({ shoutId, reporterId, reason: textField(call, 'reason'), note: optionalText(call, 'note') });
      },

      'GET /mine': (call) => {
        const { id } = tokens.requireUser(call);
        const mine = shouts.filter(({ posterId }) => posterId === id);
        return { shouts: mine.sort((a, b) => b.createdAt - a.createdAt).map(ofOwner) };
      },
      'GET /mine/:id': (call) => ofOwner(own(call)),

      'POST /mine': (call) => {
        const posterId = tokens.requireUser(call).id;
        const type = choiceField(call, 'type', TYPES);
        const headline = textField(call, 'headline', 60);
        const note = optionalText(call, 'note', 240) ?? '';
        const { offering } = fields(call);
        if ((type === 'stay') !== (typeof offering === 'boolean')) {
          refuse(422, 'VALIDATION_ERROR', 'Say whether you need somewhere or have somewhere.');
        }
        if (holdsPhoneNumber(`${headline}\n${note}`)) {
          refuse(422, 'GUARDRAIL', 'No phone numbers. Swap numbers in Messages, where nobody else can read them.');
        }
        const same = (shout: Shout) =>
          isOpen(shout) && shout.posterId === posterId && shout.headline === headline && shout.note === note;
        const before = repeatOf(shouts, same, clock.now());
        if (before) return { state: before.state };

        const shout: Shout = {
          id: randomUUID(),
          posterId,
          type,
          headline,
          note,
          offering: typeof offering === 'boolean' ? offering : null,
          state: 'waiting',
          createdAt: clock.now(),
          expiresAt: 0,
        };
        // Questions are published at once and reviewed afterwards.
        if (type === 'ask') putUp(shout);
        shouts.push(shout);
        return new Answer(201, { state: shout.state });
      },

      'POST /mine/:id/take-down': (call) => {
        const shout = own(call);
        if (isOpen(shout)) shout.state = 'taken_down';
      },
    },

    control: {
      'POST /shout/review': moderator.setDecision,
      'GET /shout/reports': () => reports,
      /** Adds any number of shouts by members who are none of the demo people. */
      'POST /shout/fill': (call) => {
        shouts.push(...inventShouts(numberField(call, 'count', 1, 100_000), clock.now()));
      },
    },
  };
};

const isOpen = ({ state }: Shout) => state === 'live' || state === 'waiting';

function timeLeft(left: number) {
  const [count, unit] = left < DAY ? [left / HOUR, 'hour'] : [left / DAY, 'day'];
  const whole = Math.max(1, Math.round(count));
  return `${whole} ${unit}${whole === 1 ? '' : 's'} left`;
}
