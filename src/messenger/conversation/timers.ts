import type { MessagesKey, Translate } from '../ui/text';

const HOUR_S = 3600;
const DAY_S = 24 * HOUR_S;

interface TimerOption {
  seconds: number;
  key: MessagesKey;
  /** The groups' pages are English in every language. */
  label: string;
}

/** How long messages can stay before they disappear; 0 is for good. */
export const DISAPPEARING_OPTIONS: readonly TimerOption[] = [
  { seconds: 0, key: 'messages.conversationDetail.timer_off', label: 'Off' },
  { seconds: HOUR_S, key: 'messages.conversationDetail.timer_1_hour', label: '1 hour' },
  { seconds: DAY_S, key: 'messages.conversationDetail.timer_24_hours', label: '1 day' },
  { seconds: 7 * DAY_S, key: 'messages.conversationDetail.timer_7_days', label: '7 days' },
  { seconds: 30 * DAY_S, key: 'messages.conversationDetail.timer_30_days', label: '30 days' },
];

const optionFor = (seconds: number) => DISAPPEARING_OPTIONS.find((option) => option.seconds === seconds);

/** The choice that a timer stands for; any other value, from another app, in hours. */
export function timerName(seconds: number, t: Translate): string {
  const option = optionFor(seconds);
  return option ? t(option.key) : `${Math.round(seconds / HOUR_S)}h`;
}

/** The same for a group; null while its messages stay. */
export function groupTimerLabel(seconds: number): string | null {
  if (seconds <= 0) return null;
  return optionFor(seconds)?.label ?? `${Math.round(seconds / HOUR_S)} h`;
}

/** The dictionaries have no words for days. */
const DAYS: Record<string, [one: string, more: string] | undefined> = {
  en: ['day', 'days'],
  pt: ['dia', 'dias'],
  es: ['día', 'días'],
  th: ['วัน', 'วัน'],
};

/** How long messages stay, as part of a sentence. */
export function timerLabel(seconds: number, t: Translate, lang: string): string {
  if (seconds >= DAY_S) {
    const days = Math.round(seconds / DAY_S);
    const [one, more] = (Object.hasOwn(DAYS, lang) && DAYS[lang]) || ['day', 'days'];
    return `${days} ${days === 1 ? one : more}`;
  }
  if (seconds >= HOUR_S) return t('messages.conversation.dur_hours', { count: Math.round(seconds / HOUR_S) });
  return t('messages.conversation.dur_minutes', { count: Math.round(seconds / 60) });
}
