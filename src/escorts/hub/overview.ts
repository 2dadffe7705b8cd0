import type { PlainRoute } from '#/navigation';
import { getListing, getMe, getMedia, isDraft, type ListingMedia } from '../client';
import { type EscortsListing, usableRates } from '../listing/listing';

export interface Overview {
  /** "none" without a listing. */
  status: string;
  listing: EscortsListing | null;
  photoCount: number;
}

export const NO_LISTING: Overview = { status: 'none', listing: null, photoCount: 0 };

const isShownPhoto = ({ kind, state }: ListingMedia) => kind === 'photo' && state !== 'rejected';

/** How many photos visitors see or will see after a review. */
export const countPhotos = async (token: string): Promise<number> =>
  (await getMedia(token)).filter(isShownPhoto).length;

/** Loads the listing, its state and its number of photos. */
export async function loadOverview(token: string): Promise<Overview> {
  const { providerStatus: status } = await getMe(token);
  if (status === 'none') return NO_LISTING;
  const [listing, photoCount] = await Promise.all([getListing(token), countPhotos(token)]);
  return { status, listing, photoCount };
}

export const canDiscard = (status: string): boolean => isDraft(status) || status === 'pending_approval';

interface Requirement {
  label: string;
  isMet(listing: EscortsListing, photos: number): boolean;
  /** The editor where it is met. */
  route?: PlainRoute;
}

/** What a listing needs before it can be sent to review. */
export const PUBLISH_CHECKLIST: readonly Requirement[] = [
  { label: 'Verified professional', isMet: () => true },
  { label: 'Category chosen', isMet: ({ category }) => category !== null, route: 'EscortsAboutYou' },
  { label: 'About me written', isMet: ({ bio }) => bio.trim() !== '', route: 'EscortsAboutYou' },
  { label: 'Rates set', isMet: ({ rates }) => usableRates(rates).length > 0, route: 'EscortsRates' },
  { label: 'District chosen', isMet: ({ postcodeDistrict }) => postcodeDistrict !== null, route: 'EscortsDistrict' },
  { label: 'At least one photo', isMet: (_, photos) => photos > 0, route: 'EscortsMedia' },
];
