import type { Translate } from '../ui/text';

/** The dictionaries have no words for days. */
const DAYS: Record<string, [one: string, more: string] | undefined> = {
  en: ['day', 'days'],
  pt: ['dia', 'dias'],
  es: ['día', 'días'],
  th: ['วัน', 'วัน'],
};

const HOUR = 3600;
const DAY = 24 * HOUR;

/** How long messages stay, in words. */
export function timerLabel(seconds: number, t: Translate, lang: string): string {
  if (seconds >= DAY) {
    const days = Math.round(seconds / DAY);
    const [one, more] = (Object.hasOwn(DAYS, lang) && DAYS[lang]) || ['day', 'days'];
    return `${days} ${days === 1 ? one : more}`;
  }
  if (seconds >= HOUR) return t('messages.conversation.dur_hours', { count: Math.round(seconds / HOUR) });
  return t('messages.conversation.dur_minutes', { count: Math.round(seconds / 60) });
}
