import { fmtDayMonth, type Translate } from './text';

const DAY_MS = 24 * 60 * 60 * 1000;

export function blockedWhen(blockedAt: number, now: number, t: Translate, lang: string): string {
  const days = Math.floor((now - blockedAt) / DAY_MS);
  if (days <= 0) return t('messages.settingsDetail.blocked_today');
  if (days === 1) return t('messages.settingsDetail.blocked_yesterday');
  if (days < 7) return t('messages.settingsDetail.blocked_days_ago', { count: days });
  return t('messages.settingsDetail.blocked_date', { date: fmtDayMonth(blockedAt, lang) });
}
