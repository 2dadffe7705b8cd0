import { randomUUID } from 'node:crypto';
import { choiceField, fields, numberField, optionalText, textField } from '../body.ts';
import { iso, MINUTE } from '../clock.ts';
import { Answer, type Call, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { isPublic, type Listing } from './listings.ts';
import type { Sessions } from './sessions.ts';

interface Message {
  id: string;
  isMine: boolean;
  body: string;
  createdAt: number;
  removed?: boolean;
}

/** What a member of the directory and a provider have written to one another. */
interface Conversation {
  id: string;
  providerId: string;
  memberName: string;
  status: 'open' | 'closed';
  archived: boolean;
  blockedAt: number | null;
  unread: number;
  messages: Message[];
}

/** An equal reply within this time is the client's repeat of a call that got no answer. */
const REPEAT_WITHIN = MINUTE;

const lastOf = ({ messages }: Conversation) => messages.at(-1);

export class Enquiries {
  all: Conversation[] = [];
  reports: object[] = [];

  constructor(
    private readonly world: World,
    private readonly sessions: Sessions,
    private readonly listings: Map<string, Listing>,
  ) {}

  /** A member writes from the directory, where only public listings can be reached. */
  write(providerId: string, memberName: string, body: string, createdAt = this.world.clock.now()): Conversation {
    const listing = this.listings.get(providerId);
    if (!listing || !isPublic(listing) || !listing.messagingEnabled) {
      return refuse(409, 'not_reachable', 'This listing takes no messages.');
    }
    const known = this.all.find((one) => one.providerId === providerId && one.memberName === memberName);
    if (known && (known.blockedAt || known.status === 'closed')) refuse(403, 'closed', 'You cannot write here.');
    const conversation: Conversation = known ?? {
      id: randomUUID(),
      providerId,
      memberName,
      status: 'open',
      archived: false,
      blockedAt: null,
      unread: 0,
      messages: [],
    };
    if (!known) this.all.push(conversation);
    conversation.messages.push({ id: randomUUID(), isMine: false, body, createdAt });
    conversation.unread += 1;
    conversation.archived = false;
    return conversation;
  }

  reset() {
    this.all = [];
    this.reports = [];
  }

  private own(call: Call): Conversation {
    const userId = this.sessions.caller(call);
    const found = this.all.find(({ id, providerId }) => id === call.params.id && providerId === userId);
    return found ?? refuse(404, 'not_found', 'There is no such conversation.');
  }

  private change = (changes: () => Partial<Conversation>) => (call: Call) => {
    Object.assign(this.own(call), changes());
  };

  private reply(call: Call) {
    const conversation = this.own(call);
    const body = textField(call, 'body', 5000).trim();
    if (conversation.status === 'closed') refuse(409, 'closed', 'This conversation is closed.');
    if (conversation.blockedAt) refuse(409, 'blocked', 'You have blocked this member.');
    const now = this.world.clock.now();
    const last = lastOf(conversation);
    const isRepeat = last?.isMine && last.body === body && last.createdAt > now - REPEAT_WITHIN;
    const message = isRepeat ? last : { id: randomUUID(), isMine: true, body, createdAt: now };
    if (!isRepeat) conversation.messages.push(message);
    return new Answer(201, { id: message.id, created_at: iso(message.createdAt) });
  }

  routes: Routes = {
    'GET /v1/conversations': (call) => {
      const userId = this.sessions.caller(call);
      const archived = call.query.get('archived');
      const shown = this.all
        .filter(({ providerId, blockedAt }) => providerId === userId && !blockedAt)
        .filter((one) => archived === null || String(one.archived) === archived)
        .sort((a, b) => (lastOf(b)?.createdAt ?? 0) - (lastOf(a)?.createdAt ?? 0));
      return {
        conversations: shown.map((one) => {
          const last = lastOf(one);
          return {
            id: one.id,
            status: one.status,
            archived: one.archived,
            unread: one.unread,
            counterparty: { name: one.memberName },
            last: last ? { snippet: last.removed ? '' : last.body.slice(0, 120), at: iso(last.createdAt) } : null,
          };
        }),
      };
    },

    'GET /v1/conversations/blocked': (call) => {
      const userId = this.sessions.caller(call);
      const blocked = this.all.flatMap(({ id, providerId, memberName, blockedAt }) =>
        providerId === userId && blockedAt
          ? [{ id, counterparty: { name: memberName }, blocked_at: iso(blockedAt) }]
          : [],
      );
      return { blocked, count: blocked.length };
    },

    'GET /v1/conversations/:id/messages': (call) => {
      const { messages } = this.own(call);
      const before = messages.findIndex(({ id }) => id === call.query.get('before'));
      const until = before === -1 ? messages.length : before;
      const limit = Number(call.query.get('limit')) || until;
      return {
        messages: messages.slice(Math.max(0, until - limit), until).map(({ id, isMine, body, createdAt, removed }) => ({
          id,
          sender: isMine ? 'me' : 'member',
          body: removed ? '' : body,
          created_at: iso(createdAt),
          removed: removed === true,
        })),
      };
    },

    'POST /v1/conversations/:id/messages': (call) => this.reply(call),
    'POST /v1/conversations/:id/read': this.change(() => ({ unread: 0 })),
    'POST /v1/conversations/:id/archive': this.change(() => ({ archived: true })),
    'POST /v1/conversations/:id/unarchive': this.change(() => ({ archived: false })),
    'POST /v1/conversations/:id/block': this.change(() => ({ blockedAt: this.world.clock.now() })),
    'POST /v1/conversations/:id/unblock': this.change(() => ({ blockedAt: null })),

    'POST /v1/safety/reports': (call) => {
      const reporterId = this.sessions.caller(call);
      this.reports.push({
        reporterId,
        targetType: choiceField(call, 'targetType', ['message', 'conversation']),
        targetRef: textField(call, 'targetRef'),
        reason: textField(call, 'reason', 100),
        details: optionalText(call, 'details'),
      });
      return new Answer(201, {});
    },
  };

  control: Routes = {
    /** A member writes: `username` is the provider, `name` the member. */
    'POST /escorts/write': (call) => {
      const { id, messages } = this.write(this.provider(call), textField(call, 'name'), textField(call, 'text'));
      return { id, messageId: messages.at(-1)?.id };
    },

    /** Many members write one message each, and one more, "Regular", writes many. */
    'POST /escorts/fill': (call) => {
      const providerId = this.provider(call);
      const start = this.world.clock.now();
      const [conversations, messages] = ['conversations', 'messages'].map((name) =>
        numberField(call, name, 0, 100_000),
      );
      for (let index = 0; index < (conversations ?? 0); index += 1) {
        this.write(providerId, `Member ${index + 1}`, `Are you free on day ${index + 1}?`, start - index * MINUTE);
      }
      for (let index = messages ?? 0; index > 0; index -= 1) {
        const text = `Message ${index}. ${'A few more words to read. '.repeat(index % 5)}`.trim();
        const { messages: written } = this.write(providerId, 'Regular', text, start - index * MINUTE);
        const last = written.at(-1);
        if (last && index % 3 === 0) last.isMine = true;
      }
    },

    /** A moderator closes a conversation, or removes one of its messages. */
    'POST /escorts/moderate': (call) => {
      const { conversationId, messageId } = fields(call);
      const found = this.all.find(({ id }) => id === conversationId) ?? refuse(404, 'not_found', 'No conversation.');
      const message = found.messages.find(({ id }) => id === messageId);
      if (message) message.removed = true;
      else found.status = 'closed';
    },

    'GET /escorts/reports': () => this.reports,
  };

  private provider(call: Call): string {
    const person = this.world.people.byUsername(textField(call, 'username'));
    return person?.id ?? refuse(404, 'NOT_FOUND', 'There is no such person.');
  }
}
