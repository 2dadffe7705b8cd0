import { daysBetween, startOfDay } from '#/base/days';
import { clockTime } from '../chat/conversations';
import { fmtDayMonth, fmtWeekday, type Translate } from '../ui/text';

export function talkedWhen(t: Translate, at: number, lang: string, now: number): string {
  const days = daysBetween(at, now);
  if (days <= 0) return t('messages.peopleList.talked_today');
  if (days === 1) return t('messages.peopleList.talked_yesterday');
  if (days < 7) return t('messages.peopleList.talked_weekday', { day: fmtWeekday(at, lang) });
  return t('messages.peopleList.talked_date', { date: fmtDayMonth(at, lang) });
}

const two = (value: number) => String(value).padStart(2, '0');

/** "14:05" for today, "03/11" for any other day. */
export function listTime(at: number, now: number): string {
  const date = new Date(at);
  return startOfDay(at) === startOfDay(now) ? clockTime(at) : `${two(date.getDate())}/${two(date.getMonth() + 1)}`;
}
