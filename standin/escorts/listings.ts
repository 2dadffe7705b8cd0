import { randomUUID } from 'node:crypto';
import { HOUR, MINUTE } from '../clock.ts';
import type { ATTRIBUTE_KINDS, CATEGORIES } from './vocabulary.ts';

export const BADGE_LIFE = 4 * HOUR;
const REMIND_BEFORE = 15 * MINUTE;

export interface Media {
  id: string;
  kind: 'photo' | 'video';
  state: 'pending' | 'approved' | 'rejected';
  rejectReason?: string;
  position: number;
  createdAt: number;
  type: string;
  data: Buffer;
}

export interface Attribute {
  kind: (typeof ATTRIBUTE_KINDS)[number];
  value: string;
}

export interface Rate {
  label: string;
  incallAmount: number | null;
  outcallAmount: number | null;
  currency: string;
  position: number;
}

export interface WorkingHours {
  dayOfWeek: number;
  startTime: string;
  endTime: string;
}

export interface Listing {
  id: string;
  /** The member whose listing it is. */
  ownerId: string;
  status: 'building' | 'pending_approval' | 'live' | 'suspended';
  submittedAt: number;
  workingName: string;
  bio: string;
  contactTerms: string;
  category: (typeof CATEGORIES)[number] | null;
  areaId: string | null;
  postcodeDistrict: string | null;
  messagingEnabled: boolean;
  revealedContact: string | null;
  paused: boolean;
  videoEnabled: boolean;
  attributes: Attribute[];
  rates: Rate[];
  media: Media[];
  hours: WorkingHours[];
  /** When the "Available now" badge ends. */
  liveUntil: number;
  reminded: boolean;
  views: number;
  saves: number;
  /** What members have given. */
  rating: { average: number; count: number } | null;
}

export const newListing = (ownerId: string, workingName: string): Listing => ({
  id: randomUUID(),
  ownerId,
  status: 'building',
  submittedAt: 0,
  workingName,
  bio: '',
  contactTerms: '',
  category: null,
  areaId: null,
  postcodeDistrict: null,
  messagingEnabled: true,
  revealedContact: null,
  paused: false,
  videoEnabled: true,
  attributes: [],
  rates: [],
  media: [],
  hours: [],
  liveUntil: 0,
  reminded: false,
  views: 0,
  saves: 0,
  rating: null,
});

export const newMedia = (item: Pick<Media, 'kind' | 'type' | 'data' | 'position' | 'createdAt'>): Media => ({
  id: randomUUID(),
  state: 'pending',
  ...item,
});

/** What visitors of the directory see. */
export const isPublic = ({ status, paused }: Listing) => status === 'live' && !paused;

export const isAvailable = ({ liveUntil }: Listing, now: number) => liveUntil > now;

export const isReminderDue = ({ liveUntil, reminded }: Listing, now: number) =>
  !reminded && liveUntil > now && liveUntil - now <= REMIND_BEFORE;

export const inOrder = (media: Media[]) =>
  [...media].sort((a, b) => a.position - b.position || a.createdAt - b.createdAt);

/** What still keeps a listing from being sent to review. */
export function missingSteps(listing: Listing): string[] {
  const has = (kind: string) => listing.attributes.some((attribute) => attribute.kind === kind);
  const steps = {
    name: listing.workingName && listing.category,
    district: listing.postcodeDistrict,
    offer: has('sees') && has('service'),
    photos: listing.media.some(({ kind, state }) => kind === 'photo' && state !== 'rejected'),
    rates: listing.rates.length > 0,
    contact: listing.contactTerms,
  };
  return Object.entries(steps).flatMap(([step, done]) => (done ? [] : [step]));
}
