import { randomUUID } from 'node:crypto';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { dice } from '../dice.ts';
import { LIFE, type Shout, TYPES } from './shouts.ts';

interface Poster {
  id: string;
  name: string;
  verified: boolean;
  area?: string;
  timeOnShout?: string;
}

const CITIES = [
  'Leeds',
  'Manchester',
  'Bristol',
  'Cardiff',
  'Glasgow',
  'Edinburgh',
  'Liverpool',
  'Brighton',
  'Nottingham',
  'Sheffield',
  'Newcastle',
  'Reading',
  'Norwich',
  'Exeter',
  'Belfast',
  'Lisbon',
];

/** Members who are none of the demo people. They have no messenger account, so their shouts cannot be answered. */
export const POSTERS: Poster[] = [
  'Kit',
  'Saoirse',
  'Bea',
  'Dani',
  'Yuki',
  'Frankie',
  'Inês',
  'Lola M',
  'Perla',
  'Juno',
  'Mali',
  'Tess',
  'Zadie',
  'Roxana',
  'Ash',
  'Coco',
  'Vera',
  'Nell',
  'Ava Rose',
  'Sunan',
].map((name, index) => ({
  id: `member-${index}`,
  name,
  verified: index % 4 !== 3,
  area: index % 5 === 4 ? undefined : CITIES[(index * 5) % CITIES.length],
  timeOnShout: index % 7 === 6 ? undefined : index % 3 === 0 ? 'Here for 2 years' : `Here for ${index + 2} months`,
}));

interface Draft {
  headline: string;
  note: string;
  offering?: boolean;
}

const DRAFTS: Record<Shout['type'], Draft[]> = {
  stay: [
    {
      headline: 'Quiet room in {city}, two weeks from Monday',
      note: 'Own bathroom, good lock, lift to the door. I am away and would like somebody kind in it.',
      offering: true,
    },
    {
      headline: 'Need a room in {city} for four nights',
      note: 'Working days only, out by ten in the morning. Clean, quiet, references from two members.',
      offering: false,
    },
    {
      headline: 'Flat share near the station, {city}',
      note: 'One of us leaves at the end of the month. Three rooms, shared diary, a door camera that we both see.',
      offering: true,
    },
    { headline: 'First time in {city}. Where do you stay?', note: '', offering: false },
    {
      headline: 'Ground floor in {city}, step-free',
      note: 'Wide doors and a parking space in front. Best in the second half of the week.',
      offering: true,
    },
  ],
  partner: [
    {
      headline: 'Duo partner for {city}, later this month',
      note: 'I have regulars who ask. Let us meet for a coffee first and see whether we laugh at the same things.',
    },
    {
      headline: 'Somebody to tour with: {city} and around',
      note: 'Two hotels, one car. I drive, you choose the music. Safer and a lot less lonely.',
    },
    { headline: 'Looking for a calm person to work alongside', note: '' },
    {
      headline: 'Photo day in {city}: share the studio?',
      note: 'I have booked it for the whole day and need half. The photographer is one of us.',
    },
  ],
  ask: [
    {
      headline: 'Accountant who does not raise an eyebrow?',
      note: 'My old one has retired. {city} would be good, by video is fine.',
    },
    { headline: 'Which laundry in {city} asks no questions?', note: '' },
    {
      headline: 'Good door camera that works without wifi?',
      note: 'The flat in {city} has no line. It should send to two phones.',
    },
    {
      headline: 'Self-defence class in {city}, anyone?',
      note: 'I would rather not go alone the first time. Tuesday evenings, beginners.',
    },
    { headline: 'How do you take a real day off?', note: 'Asking for a friend who answers messages in the bath.' },
    { headline: 'Dentist in {city} for the nervous', note: 'Kind hands, and somebody who explains before starting.' },
  ],
};

export function inventShouts(count: number, now: number, seed = count): Shout[] {
  const { below, pick } = dice(seed);
  return Array.from({ length: count }, (_, index) => {
    const type = TYPES[index % TYPES.length] ?? 'ask';
    const { headline, note, offering = null } = pick(DRAFTS[type]);
    const city = pick(CITIES);
    const createdAt = now - (1 + below(LIFE / HOUR - 3)) * HOUR - below(60) * MINUTE;
    return {
      id: randomUUID(),
      posterId: pick(POSTERS).id,
      type,
      headline: headline.replace('{city}', city),
      note: note.replace('{city}', city),
      offering,
      area: below(4) ? city : undefined,
      state: 'live',
      createdAt,
      expiresAt: createdAt + LIFE,
    };
  });
}

/** What tests and a demonstration can count on, each with a fixed id. */
const OWN: (Partial<Shout> & Pick<Shout, 'id' | 'posterId' | 'type' | 'headline' | 'state'> & { age: number })[] = [
  {
    id: 's-noor-stay',
    posterId: 'u-noor',
    type: 'stay',
    headline: 'Sunny room in Leeds, free until Sunday',
    note: 'Second floor, quiet neighbours, a cat who minds her own business.\nKeys from me in person.',
    offering: true,
    area: 'Leeds',
    state: 'live',
    age: 4 * MINUTE,
  },
  {
    id: 's-theo-ask',
    posterId: 'u-theo',
    type: 'ask',
    headline: 'Who has toured Scotland in winter?',
    state: 'live',
    age: 9 * MINUTE,
  },
  {
    id: 's-ploy-partner',
    posterId: 'u-ploy',
    type: 'partner',
    headline: 'Who comes along to Brighton in spring?',
    note: 'A sea view, two rooms, and somebody to split the driving with.',
    area: 'Brighton',
    state: 'live',
    age: 14 * MINUTE,
  },
  {
    id: 's-marisol-partner',
    posterId: 'u-marisol',
    type: 'partner',
    headline: 'Company for a week in Lisbon',
    note: 'Two rooms, one kitchen, and somebody who knows where I am.',
    area: 'Lisbon',
    state: 'live',
    age: 6.2 * DAY,
  },
  {
    id: 's-marisol-refused',
    posterId: 'u-marisol',
    type: 'stay',
    headline: 'Room wanted near 12 Harbour Street',
    note: 'Any night next week.',
    offering: false,
    state: 'rejected',
    rejectionReason: 'A street address is too much for the board. The town is enough.',
    age: 2 * DAY,
  },
  {
    id: 's-marisol-over',
    posterId: 'u-marisol',
    type: 'ask',
    headline: 'Best late supper in Cardiff?',
    state: 'expired',
    age: 20 * DAY,
  },
];

export function seedShouts(now: number): Shout[] {
  const own = OWN.map(({ age, ...shout }) => {
    const createdAt = now - age;
    return { note: '', offering: null, createdAt, expiresAt: createdAt + LIFE, ...shout };
  });
  return [...own, ...inventShouts(240, now, 11)];
}
