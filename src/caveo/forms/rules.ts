import type { TextKey } from '#/i18n';
import { isEmail } from '#/ui/emailAddress';
import { isValidPhoneNumberShape } from '#/ui/phoneNumbers';
import type { GreenFlagInput, RedFlagInput, ReportPhoto } from '../client';
import { identifierIn } from '../subjects';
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

/** A field of either form. */
export type FieldName = keyof RedFlagFields;

/** What is wrong with a field, as the key of a text; `label` is the key of a text that it names. */
export interface Problem {
  field: FieldName;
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

function subjectProblem(form: 'reportForm' | 'greenFlagForm', { type, value }: FlagFields): Problem | null {
  const text = identifierIn(type, value);
  const label = IDENTIFIER_OPTIONS.find((option) => option.type === type)?.label;
  if (!text) return { field: 'value', key: `${form}.activelabel_is_required`, label };
  const isPossible = {
    phone: isValidPhoneNumberShape(text),
    email: isEmail(text),
    username: text.length >= 2,
  };
  return isPossible[type] ? null : { field: 'value', key: `${form}.please_enter_a_valid_${type}` };
}

/** The list without the item, or with it at its end. */
export const toggle = (list: readonly string[], item: string): string[] =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];

type Rule = [isBroken: boolean, field: FieldName, key: TextKey];

function firstBroken(rules: Rule[]): Problem | null {
  const [, field, key] = rules.find(([isBroken]) => isBroken) ?? [];
  return field && key ? { field, key } : null;
}

/** The first thing that is wrong with a red flag. */
export const redFlagProblem = (fields: RedFlagFields): Problem | null =>
  subjectProblem('reportForm', fields) ??
  firstBroken([
    [fields.categories.length !== MAX_CATEGORIES, 'categories', 'reportForm.please_select_exactly_two_categories'],
    [fields.facts.length < MIN_QUICK_FACTS, 'facts', 'reportForm.tick_at_least_two_quick'],
    [countWords(fields.details) < MIN_DETAIL_WORDS, 'details', 'reportForm.please_write_at_least_20'],
    [!isBlank(fields.date) && !parseUkDateToIso(fields.date), 'date', 'reportForm.please_enter_the_date_as'],
    [!isBlank(fields.time) && !isValidTime(fields.time), 'time', 'reportForm.please_enter_the_time_as'],
  ]);

/** The first thing that is wrong with a green flag. */
export const greenFlagProblem = (fields: FlagFields): Problem | null =>
  subjectProblem('greenFlagForm', fields) ??
  firstBroken([
    [fields.categories.length === 0, 'categories', 'greenFlagForm.please_select_at_least_one'],
    [isBlank(fields.location), 'location', 'greenFlagForm.city_or_area_is_required'],
    [isBlank(fields.date), 'date', 'greenFlagForm.date_of_the_meeting_is'],
    [!parseUkDateToIso(fields.date), 'date', 'greenFlagForm.please_enter_the_date_as'],
    [isBlank(fields.time), 'time', 'greenFlagForm.time_of_the_meeting_is'],
    [!isValidTime(fields.time), 'time', 'greenFlagForm.please_enter_the_time_as'],
    [isBlank(fields.details), 'details', 'greenFlagForm.a_short_note_is_required'],
  ]);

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
    identifierValue: identifierIn(fields.type, fields.value),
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
  identifierValue: identifierIn(fields.type, fields.value),
  categories: fields.categories,
  location: fields.location.trim(),
  incidentDate: parseUkDateToIso(fields.date) ?? '',
  incidentTime: fields.time.trim(),
  details: fields.details.trim(),
});

/** A separator follows each of these. */
const PARTS = { '/': [/^(\d\d)\W*(?=\d|$)/, /^(\d\d\/\d\d)\W*(?=\d|$)/], ':': [/^(\d\d)\W*(?=\d|$)/] };

const figuresIn = (text: string) => text.replace(/\D/g, '');

/**
 * Sets the separators of a date or a time while its figures are typed, so that a keyboard of figures is enough. Each figure
 * sets all of them: a phone drops those that it has not drawn yet when the next figure is typed.
 */
export function typeFigures(separator: '/' | ':', before: string, next: string): string {
  const [typed, now] = [figuresIn(before), figuresIn(next)];
  // Corrections in the middle stay as they are typed.
  const isLonger = now.length > typed.length || next.length > before.length;
  if (!isLonger || !now.startsWith(typed)) return next;
  return PARTS[separator].reduce((text, part) => text.replace(part, `$1${separator}`), next);
}

/** The fields as the back end names them. */
const SENT_AS: Record<string, FieldName> = {
  identifierType: 'value',
  identifierValue: 'value',
  category: 'categories',
  categories: 'categories',
  location: 'location',
  incidentDate: 'date',
  incidentTime: 'time',
  details: 'details',
  photos: 'photos',
};

/** What a refused report's answer complains about first, with the field that it means if the form has it. */
export function complaintOf(details: unknown): { message: string; field?: FieldName } | null {
  const { fieldErrors, formErrors } = (details ?? {}) as {
    fieldErrors?: Record<string, string[] | undefined>;
    formErrors?: string[];
  };
  const [name, messages] = Object.entries(fieldErrors ?? {}).find(([, complaints]) => complaints?.length) ?? [];
  const message = messages?.[0] ?? formErrors?.[0];
  return message ? { message, field: SENT_AS[name ?? ''] } : null;
}
