import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, textField } from '../body.ts';
import { type Call, type Routes, refuse, under } from '../http.ts';
import { Moderator } from '../moderator.ts';
import { directoryRoutes } from './directory.ts';
import { Enquiries } from './enquiries.ts';
import { isReminderDue, type Listing, type Media } from './listings.ts';
import { SEED_ENQUIRIES, seedListings } from './seed.ts';
import { listingRoutes } from './service.ts';
import { Sessions } from './sessions.ts';

const MEDIA_STATES = { approve: 'approved', hold: 'pending', refuse: 'rejected' } as const;
const LISTING_STATES = { approve: 'live', hold: 'pending_approval', refuse: 'building' } as const;

/** The listings: the service that providers sign in to, and the public directory. */
export const createEscorts: CreateBackEnd = (world) => {
  const { clock, people, push } = world;
  /** By the id of the owner. */
  const listings = new Map<string, Listing>();
  const sessions = new Sessions(world);
  const enquiries = new Enquiries(world, sessions, listings);

  const mediaReview = new Moderator<Media>(
    clock,
    () => [...listings.values()].flatMap(({ media }) => media.filter(({ state }) => state === 'pending')),
    (item, decision, reason) => {
      item.state = MEDIA_STATES[decision];
      item.rejectReason = decision === 'refuse' ? reason : undefined;
    },
  );
  const listingReview = new Moderator<{ listing: Listing; createdAt: number }>(
    clock,
    () =>
      [...listings.values()]
        .filter(({ status }) => status === 'pending_approval')
        .map((listing) => ({ listing, createdAt: listing.submittedAt })),
    ({ listing }, decision) => {
      listing.status = LISTING_STATES[decision];
    },
  );

  const listingOf = (call: Call) =>
    listings.get(people.byUsername(textField(call, 'username'))?.id ?? '') ??
    refuse(404, 'NOT_FOUND', 'That person has no listing.');

  const control: Routes = {
    /** The decision on all listings, or all photos and videos, that wait for review now or later. */
    'POST /escorts/review': listingReview.setDecision,
    'POST /escorts/review-media': mediaReview.setDecision,

    /** Puts one person's listing into any state, such as "suspended". */
    'POST /escorts/status': (call) => {
      listingOf(call).status = choiceField(call, 'status', ['building', 'pending_approval', 'live', 'suspended']);
    },
  };

  return {
    prefix: '',
    routes: {
      ...under('/escorts', { ...listingRoutes(world, sessions, listings), ...enquiries.routes }),
      ...under('/directory', directoryRoutes(world, listings)),
    },
    control: { ...control, ...enquiries.control },

    reset() {
      sessions.reset();
      enquiries.reset();
      mediaReview.reset();
      listingReview.reset();
      listings.clear();
      for (const listing of seedListings(clock.now())) listings.set(listing.ownerId, listing);
      for (const { name, text, ago } of SEED_ENQUIRIES) enquiries.write('u-marisol', name, text, clock.now() - ago);
    },

    tick() {
      mediaReview.read();
      listingReview.read();
      for (const listing of listings.values()) {
        if (!isReminderDue(listing, clock.now())) continue;
        listing.reminded = true;
        push(listing.ownerId, { event_type: 'escorts.live_expiring' });
      }
    },
  };
};
