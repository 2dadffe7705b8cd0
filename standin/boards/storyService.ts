import { randomBytes } from 'node:crypto';
import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, fields, numberField, optionalText, textField } from '../body.ts';
import { HOUR, iso } from '../clock.ts';
import { Answer, type Call, refuse } from '../http.ts';
import { Moderator } from '../moderator.ts';
import { REACTIONS, type Story } from './stories.ts';
import { inventStories, newStory, seedStories } from './storySeed.ts';
import { holdsPhoneNumber, repeatOf } from './texts.ts';

const SESSION_LIFE = HOUR / 2;
const PAGE_SIZE = 20;
/** So many members have to report a story before it is hidden until somebody has read it again. */
const REPORTS_TO_HIDE = 3;
const DECIDED = { approve: 'approved', hold: 'auto_held', refuse: 'rejected' } as const;

/** Anonymous stories. The service has its own sessions and never tells a reader who wrote a story. */
export const createStories: CreateBackEnd = ({ clock, handoff, people }) => {
  const sessions = new Map<string, { userId: string; until: number }>();
  let stories: Story[] = [];
  let reports: object[] = [];

  const moderator = new Moderator<Story>(
    clock,
    () => stories.filter(({ state }) => state === 'pending' || state === 'auto_held'),
    (story, decision, reason) => {
      story.state = DECIDED[decision];
      story.rejectReason = decision === 'refuse' ? reason : undefined;
    },
  );

  const caller = (call: Call): string => {
    const session = sessions.get((call.headers.authorization ?? '').replace(/^Bearer /, ''));
    if (!session || session.until <= clock.now()) return refuse(401, 'SESSION_EXPIRED', 'Your session has expired.');
    return session.userId;
  };

  const published = (call: Call): Story => {
    const story = stories.find(({ id }) => id === call.params.id);
    return story?.state === 'approved' ? story : refuse(404, 'NOT_FOUND', 'This story is not here any more.');
  };

  function reactionsOf({ otherReactions, reactions }: Story, userId: string) {
    const reaction_counts: Record<string, number> = { ...otherReactions };
    for (const key of reactions.values()) reaction_counts[key] = (reaction_counts[key] ?? 0) + 1;
    return { my_reaction: reactions.get(userId) ?? null, reaction_counts };
  }

  const shownTo = (userId: string) => (story: Story) => ({
    id: story.id,
    username: story.penName,
    body: story.body,
    created_at: iso(story.createdAt),
    ...reactionsOf(story, userId),
  });

  /** A page goes on after the story at which the last one ended, however many have come since. */
  function page<Shown>(call: Call, of: Story[], show: (story: Story) => Shown) {
    const sorted = of.sort((a, b) => b.createdAt - a.createdAt || (a.id < b.id ? -1 : 1));
    const [time = Infinity, lastId = ''] = (call.query.get('cursor') ?? '').split('/');
    const isAfter = ({ createdAt, id }: Story) => createdAt < Number(time) || (createdAt === +time && id > lastId);
    const rest = call.query.has('cursor') ? sorted.filter(isAfter) : sorted;
    const items = rest.slice(0, PAGE_SIZE);
    const last = items.at(-1);
    return {
      items: items.map(show),
      next_cursor: last && rest.length > PAGE_SIZE ? `${last.createdAt}/${last.id}` : null,
    };
  }

  return {
    prefix: '/ovelo',
    reset() {
      sessions.clear();
      moderator.reset();
      reports = [];
      stories = seedStories(clock.now());
    },
    tick: () => moderator.read(),

    routes: {
      'POST /v1/auth/handoff': (call) => {
        const userId = handoff.redeem(fields(call).handoff_token, 'ovelo');
        const session_token = randomBytes(24).toString('base64url');
        const until = clock.now() + SESSION_LIFE;
        sessions.set(session_token, { userId, until });
        return { session_token, expires_at: iso(until) };
      },

      'GET /v1/reactions/config': (call) => {
        caller(call);
        return { reactions: REACTIONS };
      },

      'GET /v1/feed': (call) => {
        const me = caller(call);
        return page(
          call,
          stories.filter(({ state }) => state === 'approved'),
          shownTo(me),
        );
      },

      'GET /v1/posts/mine': (call) => {
        const me = caller(call);
        const mine = stories.filter(({ writerId }) => writerId === me);
        return page(call, mine, (story) => ({
          ...shownTo(me)(story),
          state: story.state,
          reject_reason: story.rejectReason,
        }));
      },

      'POST /v1/posts': (call) => {
        const me = caller(call);
        const body = textField(call, 'body', 2000);
        if (holdsPhoneNumber(body)) {
          const message = 'Stories cannot hold a phone number. To warn others about a person, report them in Caveo.';
          refuse(422, 'phone_number_blocked', message);
        }
        if (/\S+@\S+\.\w{2,}|https?:/i.test(body)) {
          refuse(422, 'contact_details_blocked', 'Stories cannot hold addresses or links.');
        }
        const isSame = (story: Story) => story.writerId === me && story.body === body && story.state === 'pending';
        const story = repeatOf(stories, isSame, clock.now()) ?? newStory(me, body);
        if (!stories.includes(story)) {
          story.createdAt = clock.now();
          stories.push(story);
        }
        return new Answer(201, { id: story.id, state: story.state });
      },

      'DELETE /v1/posts/:id': (call) => {
        const me = caller(call);
        const story = stories.find(({ id }) => id === call.params.id);
        if (story?.writerId !== me) return refuse(404, 'NOT_FOUND', 'There is no such story.');
        // Its writer sees a removed story until it is deleted once more.
        if (story.state === 'removed_by_author' || story.state === 'taken_down') {
          stories = stories.filter((other) => other !== story);
        } else {
          story.state = 'removed_by_author';
        }
      },

      'PUT /v1/posts/:id/reaction': (call) => {
        const me = caller(call);
        const story = published(call);
        const offered = REACTIONS.filter(({ enabled }) => enabled).map(({ key }) => key);
        story.reactions.set(me, choiceField(call, 'reaction_key', offered));
        return reactionsOf(story, me);
      },
      'DELETE /v1/posts/:id/reaction': (call) => {
        const me = caller(call);
        const story = published(call);
        story.reactions.delete(me);
        return reactionsOf(story, me);
      },

      'POST /v1/posts/:id/report': (call) => {
        const me = caller(call);
        const story = published(call);
        if (story.writerId === me) refuse(422, 'own_story', 'This is your own story. You can delete it in My posts.');
        reports.push({ storyId: story.id, reason: textField(call, 'reason'), note: optionalText(call, 'note') });
        story.reporters.add(me);
        if (story.reporters.size >= REPORTS_TO_HIDE) story.state = 'auto_hidden';
      },
    },

    control: {
      'POST /ovelo/review': moderator.setDecision,
      'GET /ovelo/reports': () => reports,
      /** Adds any number of stories: by one of the demo people, or by other members. */
      'POST /ovelo/fill': (call) => {
        const writer = people.byUsername(optionalText(call, 'username') ?? '');
        stories.push(...inventStories(numberField(call, 'count', 1, 100_000), clock.now(), writer?.id));
      },
    },
  };
};
