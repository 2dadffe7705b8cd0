import type { FeedItem } from '#/api/notifications';
import { startOfDay } from '#/base/days';
import type { IconName } from '#/ui/frame';

/** Today's rows and the earlier ones, in the back end's order. Rows without a date count as earlier. */
export function groupByDay(items: readonly FeedItem[], now: number) {
  const midnight = startOfDay(now);
  const isToday = ({ createdAt }: FeedItem) => createdAt >= midnight;
  return { today: items.filter(isToday), earlier: items.filter((item) => !isToday(item)) };
}

const CHANNEL_ICONS = new Map<unknown, IconName>([
  ['safety', 'shield-checkmark-outline'],
  ['direct_contact', 'chatbubble-ellipses-outline'],
  ['money', 'cash-outline'],
  ['account', 'person-circle-outline'],
  ['offers', 'pricetag-outline'],
]);

export const channelIcon = (channel: unknown): IconName => CHANNEL_ICONS.get(channel) ?? 'notifications-outline';

const FILTERED_TAGS = new Map<unknown, string>([
  ['quiet_hours', 'Quiet hours'],
  ['pref_off', 'Muted'],
  ['batched', 'Grouped'],
  ['feed_only', 'In app only'],
]);

/** Why no push was sent, in a word or two. */
export const filteredTag = (reason: unknown): string | undefined => FILTERED_TAGS.get(reason);
