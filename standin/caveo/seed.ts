import { DAY, HOUR, iso, MINUTE } from '../clock.ts';
import { dice } from '../dice.ts';
import type { IdentifierType, Report, SearchLogEntry } from './records.ts';
import { GREEN_CATEGORIES, GREEN_NOTES, PLACES, RED_CATEGORIES, UPDATES } from './stories.ts';

interface Client {
  type: IdentifierType;
  value: string;
  /** Slugs of the red flags against this client, the newest report last. */
  red?: string[];
  green?: number;
}

/** Clients that demonstrations and tests rely on. All numbers are from ranges reserved for fiction. */
const KNOWN_CLIENTS = {
  dangerous: { type: 'phone', value: '447700900123' },
  twoReports: { type: 'phone', value: '447700900234' },
  timeWaster: { type: 'phone', value: '447700900345' },
  welcome: { type: 'phone', value: '447700900456' },
  unknown: { type: 'phone', value: '447700900999' },
  username: { type: 'username', value: 'nightowl_dan' },
  email: { type: 'email', value: 'r.harlow@example.com' },
} as const satisfies Record<string, Client>;

const CLIENTS: Client[] = [
  {
    ...KNOWN_CLIENTS.dangerous,
    red: ['refused_to_pay', 'aggressive_threatening', 'violence_assault', 'refused_to_pay', 'violence_assault'],
    green: 1,
  },
  { ...KNOWN_CLIENTS.twoReports, red: ['stalking_harassment', 'disrespected_boundaries'] },
  { ...KNOWN_CLIENTS.timeWaster, red: ['time_waster', 'time_waster', 'time_waster', 'time_waster'] },
  { ...KNOWN_CLIENTS.welcome, green: 4 },
  { ...KNOWN_CLIENTS.username, red: ['fake_identity', 'time_waster', 'robbery_theft'] },
  { type: 'phone', value: '447700900567', red: ['underage_concern'] },
  { ...KNOWN_CLIENTS.email, red: ['refused_to_pay', 'fake_identity', 'refused_to_pay', 'other'], green: 1 },
];

/** What often comes along with something else. */
const COMPANIONS = RED_CATEGORIES.filter(({ slug }) =>
  ['time_waster', 'aggressive_threatening', 'refused_to_pay', 'disrespected_boundaries', 'fake_identity'].includes(
    slug,
  ),
);
/** An underage concern is never one of several categories. */
const COMMON = RED_CATEGORIES.filter(({ slug }) => slug !== 'underage_concern');

const NAMES = [
  'marlon',
  'silverfox',
  'tall_guy',
  'weekend',
  'mr_bishop',
  'ollie',
  'southbank',
  'kev',
  'jonas',
  'quietman',
];

function inventClients(): Client[] {
  const { below, pick } = dice(7);
  const invent = (type: IdentifierType, value: string): Client => ({
    type,
    value,
    red: below(6) === 0 ? [] : Array.from({ length: 1 + below(4) }, () => pick(COMMON).slug),
    green: below(3) === 0 ? 1 + below(3) : 0,
  });
  return [
    ...Array.from({ length: 90 }, (_, index) => invent('phone', `4477009${String(500 + index * 5).padStart(5, '0')}`)),
    ...Array.from({ length: 12 }, (_, index) => invent('phone', `4420794600${String(10 + index * 7)}`)),
    ...NAMES.map((name, index) => invent('username', `${name}${60 + index * 3}`)),
    ...NAMES.map((name, index) => invent('email', `${name.replace('_', '.')}.${index + 2}@example.com`)),
  ];
}

/** A few hundred reports by members who are none of the demo people, and a handful by `marisol` and `noor`. */
export function seedReports(now: number): Report[] {
  const { below, pick } = dice(41);
  const own = (index: number) => ({ 3: 'u-marisol', 11: 'u-noor' })[index % 40];
  const reports: Report[] = [];

  const file = (client: Client, flagType: Report['flagType'], flags: string[], details: string) => {
    const index = reports.length;
    const createdAt = now - (2 + below(540)) * DAY - below(20) * HOUR;
    const happened = iso(createdAt - below(3) * DAY - below(9) * HOUR);
    reports.push({
      id: `r-${String(index + 1).padStart(4, '0')}`,
      reporterId: own(index) ?? `member-${below(60)}`,
      flagType,
      category: flags[0] ?? 'other',
      categories: flags,
      identifierType: client.type,
      valueNormalized: client.value,
      location: below(6) ? pick(PLACES) : null,
      incidentDate: below(5) ? happened.slice(0, 10) : null,
      incidentTime: `${happened.slice(11, 13)}:00`,
      details,
      photoIds: [],
      updates: below(7) ? [] : [{ id: `u-${index}`, createdAt: createdAt + (3 * DAY) / 2, note: pick(UPDATES) }],
      createdAt,
    });
  };

  for (const client of [...CLIENTS, ...inventClients()]) {
    for (const slug of client.red ?? []) {
      const category = RED_CATEGORIES.find((one) => one.slug === slug) ?? RED_CATEGORIES[0];
      const second = pick(COMPANIONS.filter((one) => one !== category));
      // As the app composes it: the second category, the ticked facts, the member's own words.
      const also = client.value === KNOWN_CLIENTS.timeWaster.value ? [] : [`Also: ${second.label}`];
      const facts = (category?.facts ?? []).slice(0, 1 + below(2)).map((fact) => `• ${fact}`);
      file(client, 'red', [slug], [...also, ...facts, pick(category?.accounts ?? [])].join('\n'));
    }
    for (let left = client.green ?? 0; left > 0; left -= 1) {
      const first = below(GREEN_CATEGORIES.length - 3);
      file(client, 'green', GREEN_CATEGORIES.slice(first, first + 1 + below(3)), pick(GREEN_NOTES));
    }
  }
  return reports;
}

/** What `marisol` has searched before, some of it in an earlier year. */
export function seedSearches(now: number): SearchLogEntry[] {
  const { below, pick } = dice(5);
  return Array.from({ length: 34 }, (_, index) => {
    const client = pick(CLIENTS);
    const reportCount = client.red?.length ?? 0;
    return {
      type: client.type,
      valueNormalized: client.value,
      createdAt: now - index * 16 * DAY - below(600) * MINUTE,
      outcome: reportCount > 0 ? 'flagged' : 'clear',
      reportCount,
    };
  });
}
