import { DAY, HOUR } from '../clock.ts';
import { type Listing, newListing, newMedia } from './listings.ts';
import { picture } from './picture.ts';

const HUES: [number, number, number][] = [
  [214, 90, 110],
  [90, 140, 214],
  [222, 170, 90],
];

/** A listing that visitors see, with three photos. */
function publicListing(ownerId: string, workingName: string, now: number, more: Partial<Listing>): Listing {
  const media = HUES.map((hue, position) =>
    newMedia({ kind: 'photo', type: 'image/png', data: picture(hue), position, createdAt: now - DAY }),
  );
  return {
    ...newListing(ownerId, workingName),
    status: 'live',
    category: 'women',
    postcodeDistrict: 'W1',
    bio: 'Warm, curious and never in a hurry.',
    contactTerms: 'Write a day ahead, and tell me your name.',
    attributes: [
      { kind: 'sees', value: 'Men' },
      { kind: 'sees', value: 'Couples' },
      { kind: 'service', value: 'Dinner dates' },
      { kind: 'language', value: 'en' },
      { kind: 'do', value: 'Long evenings' },
      { kind: 'dont', value: 'Last-minute calls' },
    ],
    rates: [
      { label: '1 hour', incallAmount: 200, outcallAmount: 250, currency: 'GBP', position: 0 },
      { label: 'Overnight', incallAmount: null, outcallAmount: 1400, currency: 'GBP', position: 1 },
    ],
    media: media.map((item) => ({ ...item, state: 'approved' })),
    hours: [1, 2, 3, 4, 5].map((dayOfWeek) => ({ dayOfWeek, startTime: '12:00', endTime: '22:00' })),
    ...more,
  };
}

/** Marisol has a public listing; the other one belongs to none of the demo people. */
export const seedListings = (now: number): Listing[] => [
  publicListing('u-marisol', 'Marisol', now, { views: 1284, saves: 37, rating: { average: 4.9, count: 12 } }),
  publicListing('member-saoirse', 'Saoirse', now, { postcodeDistrict: 'M4', liveUntil: now + 3 * HOUR }),
];

export const SEED_ENQUIRIES: { name: string; text: string; ago: number }[] = [
  { name: 'Daniel', text: 'Hello Marisol, are you free for dinner on Friday?', ago: 2 * HOUR },
  { name: 'A. & J.', text: 'We are a couple, visiting next week. Do you travel to SE1?', ago: DAY + HOUR },
];
