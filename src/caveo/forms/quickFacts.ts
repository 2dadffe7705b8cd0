import type { TextKey, Translate } from '#/i18n';

export const MAX_CATEGORIES = 2;
export const MIN_QUICK_FACTS = 2;
/** The one fact that is offered whatever the categories are. */
export const OTHER_FACT = 'Other';

/** What often happens, by category. The English texts are what a report says, whatever language its author reads. */
const FACTS: Record<string, readonly string[]> = {
  time_waster: [
    'Confirmed then vanished',
    'Repeated no-shows',
    'Cancelled at the last minute',
    'Endless messages, never booked',
    'Gave a wrong or fake address',
  ],
  aggressive_threatening: [
    'Aggressive on the phone',
    'Aggressive in person',
    'Sent threatening messages',
    'Intimidating behaviour',
    'Verbally abusive',
  ],
  robbery_theft: ['Took cash', 'Took belongings', 'Refused to return items', 'Used a distraction to steal'],
  violence_assault: [
    'Physically assaulted me',
    'Restrained me against my will',
    'Choked or hit me',
    'A weapon was involved',
  ],
  refused_to_pay: [
    'Refused to pay',
    'Paid less than agreed',
    'Fake or reversed transfer',
    'Said they would pay later, never did',
    'Chargeback after the booking',
  ],
  disrespected_boundaries: [
    'Ignored a clear no',
    'Pushed past agreed limits',
    'Removed clothing without consent',
    'Filmed or photographed without consent',
  ],
  attempted_remove_protection: [
    'Tried to remove the condom',
    'Removed it without consent',
    'Refused protection',
    'Tampered with protection',
  ],
  stalking_harassment: [
    'Repeated unwanted contact',
    'Showed up uninvited',
    'Found my personal details',
    'Threatened to expose me',
    'Kept contacting after being blocked',
  ],
  fake_identity: [
    'Used a fake name',
    'Used fake photos',
    'A different person than expected',
    'Gave fake booking details',
  ],
  underage_concern: [],
  other: ['Made me feel unsafe', 'Behaviour was uncomfortable', 'Was dishonest', 'Would warn other members'],
};

export const QUICK_FACTS: Record<string, readonly string[]> = Object.fromEntries(
  Object.entries(FACTS).map(([category, facts]) => [category, [...facts, OTHER_FACT]]),
);

export const factKey = (fact: string): string =>
  `quickFact.${fact
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '')}`;

export function factLabel(fact: string, t: Translate): string {
  const key = factKey(fact);
  const label = t(key as TextKey);
  return label === key ? fact : label;
}

/** The facts of each chosen category under its name; a category that has none of its own is left out. */
export const groupedFactsForCategories = (categories: readonly string[]) =>
  [...new Set(categories)]
    .map((category) => ({ category, facts: FACTS[category] ?? [] }))
    .filter(({ facts }) => facts.length > 0);

/** Every fact that the chosen categories offer. */
export const factsForCategories = (categories: readonly string[]): string[] =>
  categories.length > 0 ? [...groupedFactsForCategories(categories).flatMap(({ facts }) => facts), OTHER_FACT] : [];
