import { fields, flagField, numberField } from '../body.ts';
import { iso } from '../clock.ts';
import { Answer, type Call, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { BADGE_LIFE, isAvailable, type Listing, missingSteps, newListing } from './listings.ts';
import { addMedia, shownMedia } from './media.ts';
import { readApplication, readWindows, saveProfile, shownToOwner } from './profile.ts';
import type { Sessions } from './sessions.ts';
import { AREAS, DISTRICTS, VOCABULARY } from './vocabulary.ts';

/** What a provider does with her own listing. */
export function listingRoutes({ clock, people }: World, sessions: Sessions, listings: Map<string, Listing>): Routes {
  const own = (call: Call): Listing =>
    listings.get(sessions.caller(call)) ?? refuse(404, 'no_listing', 'You have no listing yet.');

  const forMembers = (answer: unknown) => (call: Call) => {
    sessions.caller(call);
    return answer;
  };

  const badge = (listing: Listing) => {
    const live = isAvailable(listing, clock.now());
    return { live, expiresAt: live ? iso(listing.liveUntil) : null };
  };

  const itemOf = (call: Call) =>
    own(call).media.find(({ id }) => id === call.params.id) ?? refuse(404, 'not_found', 'There is no such photo.');

  return {
    'POST /v1/auth/handoff': (call) => sessions.enter(fields(call).token),

    'GET /v1/me': (call) => {
      const userId = sessions.caller(call);
      const person = people.byId(userId);
      return {
        identityUserId: userId,
        username: person?.username ?? null,
        is18Plus: true,
        roles: person?.professional ? ['provider'] : [],
        isConsumer: false,
        providerStatus: listings.get(userId)?.status ?? 'none',
        accountState: 'active',
      };
    },

    'GET /v1/areas': forMembers({ areas: AREAS }),
    'GET /v1/districts': forMembers({ districts: DISTRICTS }),
    'GET /v1/listing/vocabulary': forMembers(VOCABULARY),

    'POST /v1/provider/application': (call) => {
      const userId = sessions.caller(call);
      const person = people.byId(userId);
      if (!person?.professional || person.status !== 'approved') {
        refuse(403, 'not_verified', 'Only verified professionals can list themselves.');
      }
      if (listings.has(userId)) refuse(409, 'already_listed', 'You have a listing already.');
      const listing = { ...newListing(userId, ''), ...readApplication(call) };
      listings.set(userId, listing);
      return new Answer(201, shownToOwner(listing));
    },

    'GET /v1/provider/profile': (call) => shownToOwner(own(call)),
    'PUT /v1/provider/profile': (call) => {
      const listing = own(call);
      saveProfile(listing, call);
      return shownToOwner(listing);
    },
    'DELETE /v1/provider/profile': (call) => {
      const { ownerId, status } = own(call);
      const isPublished = status === 'live' || status === 'suspended';
      if (isPublished) refuse(409, 'published', 'A published listing cannot be discarded.');
      listings.delete(ownerId);
    },
    'POST /v1/provider/profile/submit': (call) => {
      const listing = own(call);
      if (listing.status === 'suspended') refuse(409, 'suspended', 'Your listing is suspended.');
      if (missingSteps(listing).length > 0) refuse(422, 'incomplete', 'Finish every step first.');
      if (listing.status === 'building')
        Object.assign(listing, { status: 'pending_approval', submittedAt: clock.now() });
      return shownToOwner(listing);
    },

    'POST /v1/provider/pause': (call) => {
      const listing = own(call);
      listing.paused = flagField(call, 'paused');
      if (listing.paused) listing.liveUntil = 0;
      return { paused: listing.paused };
    },

    'GET /v1/provider/live': (call) => badge(own(call)),
    'POST /v1/provider/live': (call) => {
      const listing = own(call);
      if (listing.status !== 'live') refuse(409, 'not_live', 'Your listing is not public yet.');
      if (listing.paused) refuse(409, 'paused', 'Your listing is paused. Show it again first.');
      Object.assign(listing, { liveUntil: clock.now() + BADGE_LIFE, reminded: false });
      return badge(listing);
    },
    'POST /v1/provider/live/end': (call) => {
      own(call).liveUntil = 0;
    },

    'GET /v1/provider/availability': (call) => {
      const listing = own(call);
      return {
        availability_status: isAvailable(listing, clock.now()) ? 'available' : 'off',
        windows: listing.hours.map(({ dayOfWeek, startTime, endTime }) => ({
          day_of_week: dayOfWeek,
          start_time: `${startTime}:00`,
          end_time: `${endTime}:00`,
        })),
      };
    },
    'PUT /v1/provider/availability': (call) => {
      own(call).hours = readWindows(call);
    },

    'GET /v1/provider/counts': (call) => {
      const { views, saves } = own(call);
      return { views, saves };
    },

    'GET /v1/provider/media': (call) => ({ media: shownMedia(call, own(call)) }),
    'POST /v1/provider/media/upload': (call) => {
      const { id } = addMedia(own(call), 'photo', call, clock.now());
      return new Answer(201, { id });
    },
    'POST /v1/provider/media/video': (call) => {
      const { id } = addMedia(own(call), 'video', call, clock.now());
      return new Answer(201, { id });
    },
    'PUT /v1/provider/media/:id': (call) => {
      itemOf(call).position = numberField(call, 'position', 0, 1000);
    },
    'DELETE /v1/provider/media/:id': (call) => {
      const item = itemOf(call);
      const listing = own(call);
      listing.media = listing.media.filter((other) => other !== item);
    },

    // Pictures are loaded without a session; their ids are random.
    'GET /media/:id': (call) => {
      const all = [...listings.values()].flatMap(({ media }) => media);
      const { type, data } = all.find(({ id }) => id === call.params.id) ?? refuse(404, 'not_found', 'No such photo.');
      return new Answer(200, data, { 'content-type': type, 'cache-control': 'private, max-age=86400' });
    },
  };
}
