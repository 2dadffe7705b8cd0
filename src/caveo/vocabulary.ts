import type { TextKey, Translate } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { maskPhoneForDisplay } from '#/ui/phoneNumbers';

/** What a search or a report can be about. */
export type IdentifierType = 'phone' | 'username' | 'email';

export interface IdentifierOption {
  type: IdentifierType;
  label: TextKey;
  icon: IconName;
  placeholder: TextKey;
  keyboardType: 'phone-pad' | 'default' | 'email-address';
}

export const IDENTIFIER_OPTIONS: readonly IdentifierOption[] = [
  {
    type: 'phone',
    label: 'searchType.phone',
    icon: 'call-outline',
    placeholder: 'searchPlaceholder.phone',
    keyboardType: 'phone-pad',
  },
  {
    type: 'username',
    label: 'searchType.username',
    icon: 'person-outline',
    placeholder: 'idPlaceholder.username',
    keyboardType: 'default',
  },
  {
    type: 'email',
    label: 'searchType.email',
    icon: 'mail-outline',
    placeholder: 'searchPlaceholder.email',
    keyboardType: 'email-address',
  },
];

export interface FlagCategory {
  slug: string;
  /** In English, also where the app speaks another language. */
  label: string;
  shortLabel: string;
  icon: IconName;
  flagColor: 'red' | 'amber' | 'green';
}

const category =
  (flagColor: FlagCategory['flagColor']) =>
  (slug: string, icon: IconName, label: string, shortLabel = label): FlagCategory => ({
    slug,
    label,
    shortLabel,
    icon,
    flagColor,
  });
const red = category('red');
const amber = category('amber');
const green = category('green');

/** In the order of the bits of a verdict code. */
export const RED_FLAG_CATEGORIES: readonly FlagCategory[] = [
  amber('time_waster', 'time-outline', 'Time Waster (no-show, last minute cancel)', 'Time waster'),
  red('aggressive_threatening', 'flame-outline', 'Aggressive / Threatening Behaviour', 'Aggressive'),
  red('robbery_theft', 'cash-outline', 'Robbery / Theft', 'Robbery'),
  red('violence_assault', 'alert-circle-outline', 'Violence or Physical Assault', 'Violence'),
  amber('refused_to_pay', 'card-outline', 'Refused to Pay / Payment Issue', 'Non-payment'),
  red('disrespected_boundaries', 'hand-left-outline', 'Disrespected Boundaries', 'Boundaries'),
  red('attempted_remove_protection', 'shield-outline', 'Attempted to Remove Protection', 'Protection removal'),
  red('stalking_harassment', 'footsteps-outline', 'Stalking / Harassment After Visit', 'Stalking'),
  amber('fake_identity', 'eye-off-outline', 'Fake Identity / Catfish', 'Fake identity'),
  red('underage_concern', 'warning-outline', 'Underage concern'),
  amber('other', 'help-circle-outline', 'Other'),
];

export const GREEN_FLAG_CATEGORIES: readonly FlagCategory[] = [
  green('respectful_polite', 'happy-outline', 'Respectful and Polite', 'Respectful'),
  green('paid_in_full', 'cash-outline', 'Paid in Full, No Issues', 'Paid in full'),
  green('punctual', 'time-outline', 'Punctual'),
  green('respected_boundaries', 'hand-left-outline', 'Respected Boundaries', 'Respected boundaries'),
  green('good_communication', 'chatbubble-outline', 'Good Communication', 'Good communication'),
  green('would_see_again', 'heart-outline', 'Would See Again', 'Would see again'),
  green('regular_client', 'repeat-outline', 'Regular Client', 'Regular client'),
  green('respectful_courteous', 'thumbs-up-outline', 'Respectful and Courteous', 'Courteous'),
];

const bySlug = new Map([...RED_FLAG_CATEGORIES, ...GREEN_FLAG_CATEGORIES].map((option) => [option.slug, option]));

/** A category that this version of the app does not know yet is shown as "other". */
export const getCategoryOption = (slug: string): FlagCategory =>
  bySlug.get(slug) ?? amber('other', 'help-circle-outline', slug);

const labelIn = (namespace: 'reportCategory' | 'reportCategoryShort') => (slug: string, t: Translate) => {
  const key = `${namespace}.${slug}`;
  const label = t(key as TextKey);
  return label === key ? t(`${namespace}.other`) : label;
};

export const categoryLabel = labelIn('reportCategory');
export const categoryShortLabel = labelIn('reportCategoryShort');

export const isValidTime = (text: string): boolean => /^([01]\d|2[0-3]):[0-5]\d$/.test(text.trim());

/** "DD/MM/YYYY" as "YYYY-MM-DD", or null when there is no such day. */
export function parseUkDateToIso(text: string): string | null {
  const [, day, month, year] = /^(\d{2})\/(\d{2})\/(\d{4})$/.exec(text.trim()) ?? [];
  const iso = `${year}-${month}-${day}`;
  const date = new Date(`${iso}T00:00:00Z`);
  const isReal = Number(year) >= 100 && !Number.isNaN(date.getTime()) && date.toISOString().startsWith(iso);
  return isReal ? iso : null;
}

/** Lightly masked: for the search's own result. */
export const displayIdentifierValue = (type: string, value: string): string =>
  type === 'phone' ? maskPhoneForDisplay(value) : value;

/** Heavily masked: for a report, which others may see over a shoulder. */
export function flaggedIdentifierValue(type: string, value: string): string {
  if (type === 'phone') return `•••• ${value.replace(/\D/g, '').slice(-4)}`.trimEnd();
  const name = type === 'email' ? value.split('@')[0] : value;
  return `${name?.slice(0, 2)}•••`;
}

/** The categories that a report is shown under: green flags may have several. */
export const categoriesOf = (report: { category: string; categories?: string[] }, flagType: string): string[] =>
  flagType === 'green' && report.categories?.length ? report.categories : [report.category];
