import type { LinkedDevice } from '../core/crypto/manager/linking';
import { fmtDayMonthShort, type Translate } from '../ui/text';

const PLATFORM_NAMES: Record<string, string | undefined> = {
  web: 'Web browser',
  ios: 'iPhone',
  android: 'Android phone',
};

/** First devices come first, and then the oldest. */
export const inOrder = (devices: readonly LinkedDevice[]): LinkedDevice[] =>
  [...devices].sort((a, b) => Number(b.isAnchor) - Number(a.isAnchor) || a.addedAt - b.addedAt);

export const deviceName = ({ label, platform }: Pick<LinkedDevice, 'label' | 'platform'>, t: Translate): string =>
  label || PLATFORM_NAMES[platform] || t('messages.link.this_device');

/** A share of the whole in percent, from 0 to 100. */
export const percent = (done: number, total: number): number =>
  total > 0 ? Math.min(100, Math.round((done / total) * 100)) : 0;

export function lastUseText({ addedAt, lastUsedAt, isThisDevice }: LinkedDevice, t: Translate, lang: string): string {
  const date = fmtDayMonthShort(addedAt, lang);
  return !isThisDevice && lastUsedAt > addedAt
    ? t('messages.link.linked_used', { date, when: fmtDayMonthShort(lastUsedAt, lang) })
    : t('messages.link.linked_on', { date });
}
