import type { TextKey } from '#/i18n';
import { isValidPhoneNumberShape } from '#/ui/phoneNumbers';
import type { GreenFlagInput, RedFlagInput, ReportPhoto } from '../client';
import {
  getCategoryOption,
  IDENTIFIER_OPTIONS,
  type IdentifierType,
  isValidTime,
  parseUkDateToIso,
} from '../vocabulary';
import { MAX_CATEGORIES, MIN_QUICK_FACTS } from './quickFacts';
import { countWords } from './words';

export const MIN_DETAIL_WORDS = 20;

/** What both forms ask for. */
export interface FlagFields {
  type: IdentifierType;
  /** The number, user name or e-mail address. */
  value: string;
  categories: string[];
  location: string;
  date: string;
  time: string;
  details: string;
}

export interface RedFlagFields extends FlagFields {
  facts: string[];
  photos: ReportPhoto[];
}

/** What is wrong with a form, as the key of a text; `label` is the key of a text that it names. */
export interface Problem {
  key: TextKey;
  label?: TextKey;
}

export const EMPTY_GREEN_FLAG: FlagFields = {
  type: 'phone',
  value: '',
  categories: [],
  location: '',
  date: '',
  time: '',
  details: '',
};
export const EMPTY_RED_FLAG: RedFlagFields = { ...EMPTY_GREEN_FLAG, facts: [], photos: [] };

const isBlank = (text: string) => text.trim() === '';

function identifierProblem(form: 'reportForm' | 'greenFlagForm', { type, value }: FlagFields): Problem | null {
  const text = value.trim();
  if (!text)
    return { key: `${form}.activelabel_is_required`, label: IDENTIFIER_OPTIONS.find((o) => o.type === type)?.label };
  if (type === 'phone' && !isValidPhoneNumberShape(text)) return { key: `${form}.please_enter_a_valid_phone` };
  if (type === 'email' && !/^\S+@\S+\.\S+$/.test(text)) return { key: `${form}.please_enter_a_valid_email` };
  if (type === 'username' && text.length < 2) return { key: `${form}.please_enter_a_valid_username` };
  return null;
}

/** The list without the item, or with it at its end. */
export const toggle = (list: readonly string[], item: string): string[] =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];

/** The first rule that a red flag breaks, or null. */
export function redFlagProblem(fields: RedFlagFields): Problem | null {
  const about = identifierProblem('reportForm', fields);
  if (about) return about;
  const rules: [isBroken: boolean, key: TextKey][] = [
    [fields.categories.length !== MAX_CATEGORIES, 'reportForm.please_select_exactly_two_categories'],
    [fields.facts.length < MIN_QUICK_FACTS, 'reportForm.tick_at_least_two_quick'],
    [countWords(fields.details) < MIN_DETAIL_WORDS, 'reportForm.please_write_at_least_20'],
    [!isBlank(fields.date) && !parseUkDateToIso(fields.date), 'reportForm.please_enter_the_date_as'],
    [!isBlank(fields.time) && !isValidTime(fields.time), 'reportForm.please_enter_the_time_as'],
  ];
  return firstBroken(rules);
}

/** The first rule that a green flag breaks, or null. */
export function greenFlagProblem(fields: FlagFields): Problem | null {
  const about = identifierProblem('greenFlagForm', fields);
  if (about) return about;
  return firstBroken([
    [fields.categories.length === 0, 'greenFlagForm.please_select_at_least_one'],
    [isBlank(fields.location), 'greenFlagForm.city_or_area_is_required'],
    [isBlank(fields.date), 'greenFlagForm.date_of_the_meeting_is'],
    [!parseUkDateToIso(fields.date), 'greenFlagForm.please_enter_the_date_as'],
    [isBlank(fields.time), 'greenFlagForm.time_of_the_meeting_is'],
    [!isValidTime(fields.time), 'greenFlagForm.please_enter_the_time_as'],
    [isBlank(fields.details), 'greenFlagForm.a_short_note_is_required'],
  ]);
}

function firstBroken(rules: [isBroken: boolean, key: TextKey][]): Problem | null {
  const broken = rules.find(([isBroken]) => isBroken);
  return broken ? { key: broken[1] } : null;
}

/** A report has one category of its own. The second one and the facts go into its text, in English for every reader. */
export function redFlagInput(fields: RedFlagFields): RedFlagInput {
  const [category = 'other', second] = fields.categories;
  const lines = [
    second && `Also: ${getCategoryOption(second).label}`,
    ...fields.facts.map((fact) => `• ${fact}`),
    fields.details.trim(),
  ];
  return {
    identifierType: fields.type,
    identifierValue: fields.value.trim(),
    category,
    location: fields.location.trim() || undefined,
    incidentDate: parseUkDateToIso(fields.date) ?? undefined,
    incidentTime: fields.time.trim() || undefined,
    details: lines.filter(Boolean).join('\n') || undefined,
    photos: fields.photos,
  };
}

export const greenFlagInput = (fields: FlagFields): GreenFlagInput => ({
  identifierType: fields.type,
  identifierValue: fields.value.trim(),
  categories: fields.categories,
  location: fields.location.trim(),
  incidentDate: parseUkDateToIso(fields.date) ?? '',
  incidentTime: fields.time.trim(),
  details: fields.details.trim(),
});

/** Where a date or a time that is being typed needs its next separator: after two figures, or before the third. */
const NEXT_SEPARATOR = { '/': /^(\d\d(?:\/\d\d)?)(\d?)$/, ':': /^(\d\d)(\d?)$/ };

/** Sets the separators of a date or a time while its figures are typed, so that a keyboard of figures is enough. */
export function typeFigures(separator: '/' | ':', before: string, next: string): string {
  if (next.length <= before.length) return next;
  return next.replace(NEXT_SEPARATOR[separator], `$1${separator}$2`).replace(separator + separator, separator);
}

/** What a refused report's answer complains about first. */
export function complaintOf(details: unknown): string | undefined {
  const { fieldErrors, formErrors } = (details ?? {}) as {
    fieldErrors?: Record<string, string[] | undefined>;
    formErrors?: string[];
  };
  return Object.values(fieldErrors ?? {}).find((messages) => messages?.length)?.[0] ?? formErrors?.[0];
}
