export type IdentifierType = 'phone' | 'username' | 'email';

export interface Report {
  id: string;
  reporterId: string;
  flagType: 'red' | 'green';
  category: string;
  categories: string[];
  identifierType: IdentifierType;
  valueNormalized: string;
  location: string | null;
  /** "YYYY-MM-DD" */
  incidentDate: string | null;
  /** "HH:MM" */
  incidentTime: string | null;
  details: string | null;
  photoIds: string[];
  updates: { id: string; createdAt: number; note: string }[];
  createdAt: number;
  /** Why its author wants it back; a moderator has not decided yet. */
  withdrawalReason?: string;
}

export interface SearchLogEntry {
  type: IdentifierType;
  valueNormalized: string;
  createdAt: number;
  outcome: 'flagged' | 'clear';
  reportCount: number;
}

/** One form for everything people type for the same client. */
export function normalise(type: IdentifierType, typed: string): string {
  const text = typed.trim().toLowerCase();
  if (type === 'username') return text.replace(/^@/, '');
  if (type === 'email') return text;
  const digits = text
    .replaceAll('(0)', '')
    .replace(/[^\d+]/g, '')
    .replace(/^(\+|00)/, '');
  return digits
    .replace(/^440/, '44')
    .replace(/^0(?=\d)/, '44')
    .replace(/^7\d{9}$/, '44$&');
}

/** What a search is about, whatever kind the person has chosen. */
export function classify(type: IdentifierType, typed: string): IdentifierType {
  if (/^\S+@\S+\.\S+$/.test(typed.trim())) return 'email';
  return type === 'username' && /^\+?[\d\s()-]{9,}$/.test(typed.trim()) ? 'phone' : type;
}

/** Whether there can be such a number, user name or address at all: none but these is searched or reported. */
export function isPossible(type: IdentifierType, typed: string): boolean {
  const text = typed.trim();
  if (type === 'email') return /^\S+@\S+\.\S+$/.test(text);
  if (type === 'username') return text.length <= 100 && /[\p{L}\p{N}].*[\p{L}\p{N}]/u.test(text);
  // Some countries have numbers of seven figures, the country code counted in.
  const digits = normalise('phone', text).length;
  return !/[\p{L}@]/u.test(text) && digits >= (/^(\+|00)/.test(text) ? 7 : 9) && digits <= 15;
}
