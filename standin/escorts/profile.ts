import { choiceField, fields, flagField, optionalText, textField } from '../body.ts';
import { type Call, refuse } from '../http.ts';
import type { Attribute, Listing, Rate, WorkingHours } from './listings.ts';
import { AREAS, ATTRIBUTE_KINDS, CATEGORIES, DISTRICTS, isDistrict } from './vocabulary.ts';

type Entry = Record<string, unknown>;

const invalid = (message: string) => refuse(422, 'invalid', message);

/** A list of records in a call's body; a missing one is null. */
function entries(call: Call, name: string): Entry[] | null {
  const list = fields(call)[name];
  if (list === undefined) return null;
  const isList = Array.isArray(list) && list.every((entry) => typeof entry === 'object' && entry !== null);
  return isList ? list : invalid(`"${name}" must be a list.`);
}

/** A text that may be empty. */
const freeText = (call: Call, name: string, longest: number) => {
  const text = fields(call)[name];
  if (typeof text !== 'string') return invalid(`"${name}" is missing.`);
  return text.length > longest ? invalid(`"${name}" is too long.`) : text.trim();
};

function readAttribute({ kind, value }: Entry): Attribute {
  const known = ATTRIBUTE_KINDS.find((name) => name === kind) ?? invalid('That kind of attribute is unknown.');
  return typeof value === 'string' && value.trim() ? { kind: known, value: value.trim() } : invalid('A line is empty.');
}

function readAmount(amount: unknown): number | null {
  if (amount === null || amount === undefined) return null;
  const isPrice = typeof amount === 'number' && amount >= 0 && amount < 1_000_000;
  return isPrice ? amount : invalid('That is not a price.');
}

function readRate({ label, incallAmount, outcallAmount, currency }: Entry, position: number): Rate {
  if (typeof label !== 'string' || !label.trim()) return invalid('A rate needs a length.');
  return {
    label: label.trim(),
    incallAmount: readAmount(incallAmount),
    outcallAmount: readAmount(outcallAmount),
    currency: ['GBP', 'EUR', 'USD'].find((known) => known === currency) ?? invalid('That currency is unknown.'),
    position,
  };
}

function readHours({ dayOfWeek, startTime, endTime }: Entry): WorkingHours {
  const isTime = (time: unknown): time is string => /^([01]\d|2[0-3]):[0-5]\d$/.test(String(time));
  const day = [0, 1, 2, 3, 4, 5, 6].find((known) => known === dayOfWeek) ?? invalid('That day is unknown.');
  return isTime(startTime) && isTime(endTime) ? { dayOfWeek: day, startTime, endTime } : invalid('That is not a time.');
}

/** The first form of a listing. */
export const readApplication = (call: Call): Partial<Listing> => ({
  workingName: textField(call, 'workingName', 60).trim(),
  category: choiceField(call, 'category', CATEGORIES),
  bio: optionalText(call, 'bio')?.trim() ?? '',
  areaId: AREAS.find(({ id }) => id === fields(call).areaId)?.id ?? null,
});

/** Changes a listing as its owner has saved it, or refuses the whole change. */
export function saveProfile(listing: Listing, call: Call) {
  const body = fields(call);
  const { postcodeDistrict = listing.postcodeDistrict } = body;
  if (postcodeDistrict !== null && !isDistrict(postcodeDistrict)) {
    refuse(422, 'bad_district', 'There is no such district.');
  }
  const attributes = entries(call, 'attributes')?.map(readAttribute) ?? [];
  const replaced = Array.isArray(body.attributeKinds) ? body.attributeKinds : [];
  const kept = listing.attributes.filter(({ kind }) => !replaced.includes(kind));
  const changes: Partial<Listing> = {
    workingName: freeText(call, 'workingName', 60) || invalid('A listing needs a working name.'),
    bio: freeText(call, 'bio', 2000),
    contactTerms: freeText(call, 'contactTerms', 1000),
    category: body.category === undefined ? listing.category : choiceField(call, 'category', CATEGORIES),
    postcodeDistrict: postcodeDistrict as string | null,
    messagingEnabled: flagField(call, 'messagingEnabled'),
    revealedContact: optionalText(call, 'revealedContact', 40)?.trim() ?? null,
    attributes: [...kept, ...attributes.filter(({ kind }) => replaced.includes(kind))],
    rates: entries(call, 'rates')?.map(readRate) ?? listing.rates,
  };
  Object.assign(listing, changes);
}

export const readWindows = (call: Call) => entries(call, 'windows')?.map(readHours) ?? invalid('"windows" is missing.');

/** A listing as its owner reads it. */
export function shownToOwner(listing: Listing) {
  const district = DISTRICTS.find(({ code }) => code === listing.postcodeDistrict);
  return {
    profile: {
      id: listing.id,
      status: listing.status,
      working_name: listing.workingName,
      bio: listing.bio,
      contact_terms: listing.contactTerms,
      category: listing.category,
      area_id: listing.areaId,
      city_name: district?.city ?? AREAS.find(({ id }) => id === listing.areaId)?.city ?? null,
      postcode_district: listing.postcodeDistrict,
      public_listing: listing.status === 'live' && !listing.paused,
      messaging_enabled: listing.messagingEnabled,
      revealed_contact: listing.revealedContact,
      paused: listing.paused,
      video_enabled: listing.videoEnabled,
      rating_avg: listing.rating?.average ?? null,
      rating_count: listing.rating?.count ?? 0,
    },
    attributes: listing.attributes,
    rates: listing.rates.map(({ label, incallAmount, outcallAmount, currency, position }) => ({
      label,
      incall_amount: incallAmount,
      outcall_amount: outcallAmount,
      currency,
      position,
    })),
  };
}
