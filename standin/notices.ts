import { randomUUID } from 'node:crypto';
import type { Clock } from './clock.ts';
import type { PushData, PushService } from './push.ts';

export const CHANNELS = ['safety', 'direct_contact', 'money', 'account', 'offers'] as const;
export type Channel = (typeof CHANNELS)[number];

export interface FeedItem {
  id: string;
  title: string;
  body: string;
  channel: Channel;
  unread: boolean;
  createdAt: number;
  eventType: string;
  /** Why no push was sent. */
  filteredReason?: 'quiet_hours' | 'pref_off' | 'batched' | 'feed_only';
}

export type Preferences = Record<Channel, boolean> & {
  quiet_hours_enabled: boolean;
  quiet_start: string;
  quiet_end: string;
};

interface Box {
  feed: FeedItem[];
  preferences: Preferences;
  mutedThreads: string[];
}

type Notice = Pick<FeedItem, 'channel' | 'title' | 'body'>;

/** The feed's texts for the push events that are listed there. */
const NOTICES: Record<string, Notice> = {
  alarm: { channel: 'safety', title: 'Alarm', body: 'Somebody who trusts you needs help.' },
  nudge: { channel: 'safety', title: 'Your check-in ends soon', body: 'Say that you are safe, or add time.' },
  circle_invite: { channel: 'safety', title: 'Invitation', body: 'Somebody asks you to be one of their three.' },
  'messages.new_message': { channel: 'direct_contact', title: 'New message', body: 'It waits for you in Messages.' },
  'shout.answer_received': { channel: 'direct_contact', title: 'New answer', body: 'Somebody answered your Shout.' },
  'account.approved': { channel: 'account', title: 'You are verified', body: 'Your account was approved.' },
  'account.photo_approved': {
    channel: 'account',
    title: 'Your photo was approved',
    body: 'Other members can see it now.',
  },
  'account.photo_rejected': {
    channel: 'account',
    title: 'Your photo was not approved',
    body: 'Nobody else has seen it. You can choose another one.',
  },
  'escorts.live_expiring': { channel: 'money', title: 'Available now ends soon', body: 'Renew it to stay visible.' },
};

/** Everybody's feed inside the app, and the rules for which of its items are also sent as pushes. */
export class Notices {
  private boxes = new Map<string, Box>();

  constructor(
    private readonly clock: Clock,
    private readonly phones: PushService,
  ) {}

  of(userId: string): Box {
    const known = this.boxes.get(userId);
    if (known) return known;
    const box: Box = { feed: [], preferences: { ...DEFAULTS }, mutedThreads: [] };
    this.boxes.set(userId, box);
    return box;
  }

  push(userId: string, data: PushData, delivered?: () => void) {
    const eventType = data.type ?? data.event_type ?? '';
    const notice = NOTICES[eventType];
    const filteredReason = notice && this.heldBack(this.of(userId), notice.channel, data.thread_id);
    if (notice) this.add(userId, { ...notice, eventType, filteredReason });
    if (!filteredReason) this.phones.send(userId, data, delivered);
  }

  add(userId: string, item: Omit<FeedItem, 'id' | 'unread' | 'createdAt'>) {
    this.of(userId).feed.unshift({ id: randomUUID(), unread: true, createdAt: this.clock.now(), ...item });
  }

  reset() {
    this.boxes.clear();
  }

  private heldBack({ preferences, mutedThreads }: Box, channel: Channel, threadId = ''): FeedItem['filteredReason'] {
    if (channel === 'safety') return undefined;
    if (!preferences[channel] || mutedThreads.includes(threadId)) return 'pref_off';
    return isQuiet(preferences, new Date(this.clock.now()).getHours()) ? 'quiet_hours' : undefined;
  }
}

const DEFAULTS: Preferences = {
  safety: true,
  direct_contact: true,
  money: true,
  account: true,
  offers: false,
  quiet_hours_enabled: false,
  quiet_start: '22:00',
  quiet_end: '07:00',
};

function isQuiet({ quiet_hours_enabled, quiet_start, quiet_end }: Preferences, hour: number) {
  const start = Number.parseInt(quiet_start, 10);
  const end = Number.parseInt(quiet_end, 10);
  if (!quiet_hours_enabled) return false;
  return start <= end ? hour >= start && hour < end : hour >= start || hour < end;
}
