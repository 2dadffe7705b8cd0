import type { TextKey } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { enteredNumber } from '#/ui/phoneNumbers';
import type { Alarm, AlarmRecipient } from './client';

export const isLive = ({ state }: Alarm) => state !== 'stood_down' && state !== 'timed_out';

/** By the back end's own clock, which may differ from the phone's. */
export function wasRaisedSince({ raised_at, now }: Alarm, at: number): boolean {
  const age = Date.parse(now ?? '') - Date.parse(raised_at ?? '');
  return age <= Date.now() - at;
}

/** A live alarm still goes out to phones that come on later. */
export const hasReachedNobody = (alarm: Alarm): boolean =>
  alarm.reachable_at_raise === 0 &&
  !(isLive(alarm) && alarm.recipients.some((member) => member.delivered_at || member.seen_at || member.response));

/** What the owner reads above everything else, and the advice that goes with it. */
export function headlineOf(alarm: Alarm): { title: TextKey; notice?: TextKey } {
  if (alarm.state === 'stood_down') return { title: 'alarmTruth.title_stood_down' };
  if (alarm.state === 'timed_out') {
    return {
      title: 'alarmTruth.title_timed_out',
      notice: hasReachedNobody(alarm) ? 'alarmTruth.nobody_box' : 'alarmTruth.timed_out_box',
    };
  }
  if (hasReachedNobody(alarm)) return { title: 'alarmTruth.title_reached_nobody', notice: 'alarmTruth.nobody_box' };
  return { title: 'alarmTruth.title_sent' };
}

export interface MemberStatus {
  text: TextKey;
  tone: 'safe' | 'warn' | 'muted';
  icon: IconName;
}

/** How far the alarm has come with one member: the furthest thing that is known. */
export function statusOf({ response, seen_at, delivered_at, reachable }: AlarmRecipient): MemberStatus {
  if (response === 'calling') return { text: 'alarmTruth.status_calling', tone: 'safe', icon: 'call' };
  if (response === 'going') return { text: 'alarmTruth.status_on_the_way', tone: 'safe', icon: 'walk' };
  if (response === 'safe') return { text: 'alarmTruth.status_says_safe', tone: 'safe', icon: 'checkmark-circle' };
  if (seen_at) return { text: 'alarmTruth.status_seen', tone: 'warn', icon: 'eye-outline' };
  if (delivered_at) return { text: 'alarmTruth.status_reached', tone: 'warn', icon: 'phone-portrait-outline' };
  if (reachable === false) {
    return { text: 'alarmTruth.status_no_phone', tone: 'muted', icon: 'notifications-off-outline' };
  }
  return { text: 'alarmTruth.status_not_seen', tone: 'muted', icon: 'time-outline' };
}

/** How many members have marked the owner safe. */
export const safeMarks = ({ recipients }: Alarm) =>
  recipients.filter(({ response, checked_safe_at }) => response === 'safe' || checked_safe_at).length;

/** Numbers as people write them: digits in groups, perhaps with a "+" in front. */
const WRITTEN_NUMBERS = /\+?\s*(?:\d[\s().–-]*\/?){3,}/g;

/**
 * The one number of a free text that the dialler may get, the longest. The text is another person's: it may hold an
 * extension or a second number, and a dialler acts on more than digits.
 */
export function dialable(text: string | null | undefined): string {
  const written =
    enteredNumber(text ?? '')
      .replaceAll('(0)', '')
      .match(WRITTEN_NUMBERS) ?? [];
  const numbers = written.map((number) => number.replace(/[^\d+]/g, ''));
  return numbers.reduce((longest, number) => (number.length > longest.length ? number : longest), '');
}
