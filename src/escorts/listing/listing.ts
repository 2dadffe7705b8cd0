import { textOf, type Wire } from '#/api/records';

export const ATTRIBUTE_KINDS = ['sees', 'service', 'language', 'do', 'dont'] as const;
export type AttributeKind = (typeof ATTRIBUTE_KINDS)[number];

export const CATEGORIES = ['women', 'men', 'trans'] as const;
export type Category = (typeof CATEGORIES)[number];

export const CURRENCIES = ['GBP', 'EUR', 'USD'] as const;

export interface ListingAttribute {
  kind: AttributeKind;
  value: string;
}

export interface ListingRate {
  /** The length of the booking, in the provider's own words. */
  label: string;
  incallAmount: number | null;
  outcallAmount: number | null;
  currency: string;
  position: number;
}

/** A provider's listing as the editors hold it. */
export interface EscortsListing {
  id: string;
  status: string;
  workingName: string;
  bio: string;
  /** The terms of a booking. */
  contactTerms: string;
  category: Category | null;
  postcodeDistrict: string | null;
  messagingEnabled: boolean;
  /** A phone number that a member sees once the provider has replied. */
  revealedContact: string | null;
  paused: boolean;
  videoEnabled: boolean;
  /** What members have given on average, and how many. */
  ratingAvg: number | null;
  ratingCount: number;
  /** All kinds mixed; within a kind, in her order. */
  attributes: ListingAttribute[];
  rates: ListingRate[];
}

const listOf = (value: unknown): Wire[] => (Array.isArray(value) ? value.map((item) => item ?? {}) : []);
const isKind = (kind: unknown): kind is AttributeKind => ATTRIBUTE_KINDS.includes(kind as AttributeKind);

function amountOf(value: unknown): number | null {
  if (typeof value !== 'number' && !textOf(value).trim()) return null;
  const amount = Number(value);
  return Number.isFinite(amount) ? amount : null;
}

/** Reads the back end's answer. */
export function listingFromProfile(answer: unknown): EscortsListing {
  const { profile, attributes, rates } = (answer ?? {}) as Wire;
  const fields = (profile ?? {}) as Wire;
  return {
    id: fields.id == null ? '' : String(fields.id),
    status: fields.status == null ? 'building' : String(fields.status),
    workingName: textOf(fields.working_name),
    bio: textOf(fields.bio),
    contactTerms: textOf(fields.contact_terms),
    category: CATEGORIES.find((category) => category === fields.category) ?? null,
    postcodeDistrict: textOf(fields.postcode_district) || null,
    messagingEnabled: fields.messaging_enabled !== false,
    revealedContact: textOf(fields.revealed_contact) || null,
    paused: fields.paused === true,
    videoEnabled: fields.video_enabled !== false,
    ratingAvg: amountOf(fields.rating_avg),
    ratingCount: amountOf(fields.rating_count) ?? 0,
    attributes: listOf(attributes).flatMap(({ kind, value }) =>
      isKind(kind) && textOf(value) ? [{ kind, value: textOf(value) }] : [],
    ),
    rates: listOf(rates)
      .map((rate, index) => ({
        label: textOf(rate.label),
        incallAmount: amountOf(rate.incall_amount),
        outcallAmount: amountOf(rate.outcall_amount),
        currency: textOf(rate.currency) || 'GBP',
        position: typeof rate.position === 'number' ? rate.position : index,
      }))
      .sort((one, other) => one.position - other.position),
  };
}

/** What saves a listing. The kinds named in `attributeKinds` are replaced whole, empty ones too. */
export function saveBody(listing: EscortsListing) {
  const { category, postcodeDistrict } = listing;
  return {
    workingName: listing.workingName.trim(),
    bio: listing.bio.trim(),
    contactTerms: listing.contactTerms.trim(),
    ...(category && { category }),
    ...(postcodeDistrict && { postcodeDistrict }),
    messagingEnabled: listing.messagingEnabled,
    revealedContact: listing.revealedContact?.trim() || null,
    attributeKinds: ATTRIBUTE_KINDS,
    attributes: ATTRIBUTE_KINDS.flatMap((kind) => valuesOf(listing, kind).map((value) => ({ kind, value }))),
    rates: usableRates(listing.rates).map(({ label, incallAmount, outcallAmount, currency }, position) => ({
      label: label.trim(),
      incallAmount,
      outcallAmount,
      currency,
      position,
    })),
  };
}

export const valuesOf = ({ attributes }: EscortsListing, wanted: AttributeKind): string[] =>
  attributes.filter(({ kind }) => kind === wanted).map(({ value }) => value);

/** The listing with one kind of attributes replaced: without blanks and repeats. */
export function withKind(listing: EscortsListing, kind: AttributeKind, values: readonly string[]): EscortsListing {
  const kept = new Set(values.map((value) => value.trim()).filter(Boolean));
  const others = listing.attributes.filter((attribute) => attribute.kind !== kind);
  return { ...listing, attributes: [...others, ...[...kept].map((value) => ({ kind, value }))] };
}

/** Rates that say for how long and for how much. */
export const usableRates = (rates: readonly ListingRate[]): ListingRate[] =>
  rates.filter(
    ({ label, incallAmount, outcallAmount }) =>
      label.trim() !== '' && (incallAmount !== null || outcallAmount !== null),
  );

/** The steps of setting up a listing, in the order in which they are worked through. */
export const SETUP_STEPS = ['name', 'district', 'offer', 'photos', 'rates', 'contact'] as const;
export type SetupStep = (typeof SETUP_STEPS)[number];

/** Which steps are done. Refused photos do not count. */
export const setupDone = (listing: EscortsListing, photoCount: number): Record<SetupStep, boolean> => ({
  name: listing.workingName.trim() !== '' && listing.category !== null,
  district: listing.postcodeDistrict !== null,
  offer: valuesOf(listing, 'sees').length > 0 && valuesOf(listing, 'service').length > 0,
  photos: photoCount > 0,
  rates: usableRates(listing.rates).length > 0,
  contact: listing.contactTerms.trim() !== '',
});
