import { createHandoffClient, type HandoffRequest } from '#/api/handoffSession';
import { ApiError, parseJson, unreadable } from '#/api/http';
import { answerOf, type Change, settle } from '#/api/outcome';
import { recordsIn, textOf, textsIn, type Wire } from '#/api/records';
import { config } from '#/base/config';
import { type EscortsListing, listingFromProfile, saveBody } from './listing/listing';
import { reorderCalls } from './listing/order';
import { districtFrom, mediaFrom } from './records';

export const ESCORTS_BASE = config.escortsUrl;

/** What every call of the listings back end rejects with. */
export class EscortsError extends ApiError {
  override name = 'EscortsError';
}

/**
 * "none" (no listing yet), "building", "applied", "pending_approval" (in review), "live" or "suspended"; any other is
 * shown as a draft.
 */
export type ProviderStatus = string;

/** A listing that was never sent to the reviewers. */
export const isDraft = (status: ProviderStatus): boolean => status === 'building' || status === 'applied';

export interface EscortsMe {
  identityUserId: string;
  handle: string | null;
  is18Plus: boolean;
  roles: string[];
  isConsumer: boolean;
  providerStatus: ProviderStatus;
  accountState: string;
}

export interface Area {
  /** As it came: the back end may count its areas in numbers. */
  id: string | number;
  label: string;
}

export interface District {
  /** What a listing stores. */
  code: string;
  label: string;
  city: string;
  position: number;
}

export interface WorkingHoursWindow {
  /** 0 is Sunday. */
  dayOfWeek: number;
  /** "HH:MM", or "HH:MM:SS" as the back end stores it. */
  startTime: string;
  endTime: string;
}

export interface LiveState {
  live: boolean;
  expiresAt?: string | null;
}

export interface ListingCounts {
  views: number;
  saves: number;
}

export interface ListingVocabulary {
  sees: string[];
  services: string[];
  languages: { code: string; name: string }[];
}

export interface ListingMedia {
  id: string;
  /** "photo" or "video"; items of any other kind are not shown. */
  kind: string;
  /** "approved" is shown, "rejected" refused, anything else is being looked at. */
  state: string;
  reject_reason: string;
  position: number;
  created_at: string;
  url: string;
  /** A still picture of a video. */
  poster: string;
}

export interface Application {
  workingName: string;
  areaId?: Area['id'];
  bio?: string;
  category?: string;
}

export type Token = string | null;

/** The error of an answer without success, whose `error` is an object with a message and a code, or a code. */
export function escortsAnswerError(
  status: number,
  answer: string,
  fallback = `Request failed (${status})`,
): EscortsError {
  const { error, message } = (parseJson(answer) ?? {}) as { error?: unknown; message?: unknown };
  const record = (typeof error === 'object' && error !== null ? error : {}) as { message?: unknown; code?: unknown };
  const asText = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);
  const words = asText(record.message) ?? asText(message) ?? asText(error) ?? fallback;
  return new EscortsError(status, words, undefined, asText(record.code) ?? asText(error));
}

export const {
  getSession: getEscortsSession,
  request: escortsRequest,
  withSession,
} = createHandoffClient({
  targetApp: 'escorts',
  name: 'Escorts',
  baseUrl: ESCORTS_BASE,
  handoffPath: '/v1/auth/handoff',
  handoffBody: (token) => ({ token }),
  readSession: ({ sessionToken, expiresInSeconds }) => ({
    token: sessionToken,
    expiresAtMs: Date.now() + (Number(expiresInSeconds) || 1800) * 1000,
  }),
  pauseMs: 1200,
  failure: (status, message, code) => new EscortsError(status, message, undefined, code),
  errorOf: escortsAnswerError,
});

/** An answer without the list that was asked for fails: it would read as an empty one. */
export async function getList(token: Token, path: string, name: string): Promise<Wire[]> {
  const list = (await escortsRequest<Wire | null>(path, { token }))?.[name];
  if (!Array.isArray(list)) throw unreadable();
  return recordsIn(list);
}

export const post = (token: Token, path: string, body?: HandoffRequest['body']) =>
  escortsRequest(path, { token, method: 'POST', body });

export async function getMe(token: Token): Promise<EscortsMe> {
  const me = (await escortsRequest<Wire | null>('/v1/me', { token })) ?? {};
  if (typeof me.providerStatus !== 'string') throw unreadable();
  return {
    identityUserId: String(me.identityUserId ?? ''),
    handle: (me.username as string | undefined) ?? null,
    is18Plus: me.is18Plus === true,
    roles: Array.isArray(me.roles) ? me.roles : [],
    isConsumer: me.isConsumer === true,
    providerStatus: me.providerStatus,
    accountState: String(me.accountState ?? ''),
  };
}

export async function getAreas(token: Token): Promise<Area[]> {
  const answer = await escortsRequest<Wire | null>('/v1/areas', { token });
  return recordsIn(answer?.areas).map(({ id, city, area_name }) => ({
    id: id as Area['id'],
    label: [city, area_name].filter(textOf).join(', '),
  }));
}

export async function getDistricts(token: Token): Promise<District[]> {
  const answer = await escortsRequest<Wire | null>('/v1/districts', { token });
  return recordsIn(answer?.districts)
    .map(districtFrom)
    .sort((one, other) => one.position - other.position);
}

export async function getVocabulary(token: Token): Promise<ListingVocabulary> {
  const answer = await escortsRequest<Wire | null>('/v1/listing/vocabulary', { token });
  if (!answer) throw unreadable();
  return {
    sees: textsIn(answer.sees),
    services: textsIn(answer.services),
    languages: recordsIn(answer.languages)
      .map(({ code, name }) => ({ code: textOf(code), name: textOf(name) || textOf(code) }))
      .filter(({ code }) => code),
  };
}

/** The newest save. It never rejects. */
let lastSave: Promise<unknown> = Promise.resolve();

/** What is read during a save would be out of date when it arrives, so this waits for the save. */
export async function getListing(token: Token): Promise<EscortsListing> {
  await lastSave;
  return readListing(token);
}

type ListingChange = (listing: EscortsListing) => EscortsListing;

/** The back end may show a save some seconds late. Until then, it is made once more in what is read. */
const LATE_MS = 30_000;
let saves: readonly { id: string; change: ListingChange; until: number }[] = [];

/** An answer without a profile fails: it would read as an empty listing, and be saved over the real one. */
async function readListing(token: Token): Promise<EscortsListing> {
  const answer = await escortsRequest<Wire | null>('/v1/provider/profile', { token });
  if (!answer?.profile) throw unreadable();
  const listing = listingFromProfile(answer);
  saves = saves.filter(({ id, until }) => id === listing.id && Date.now() < until);
  return saves.reduce((read, { change }) => change(read), listing);
}

const isSame = (one: EscortsListing, other: EscortsListing) =>
  JSON.stringify(saveBody(one)) === JSON.stringify(saveBody(other));

/**
 * Changes the listing and answers it as it is stored then. The whole listing is written each time, so it is read first
 * (another phone may have changed it), and saves of several pages follow one another.
 */
export const saveListing = (token: Token, change: ListingChange): Change<EscortsListing> => ({
  send() {
    const save = lastSave.then(async () => {
      const changed = change(await readListing(token));
      await escortsRequest('/v1/provider/profile', { token, method: 'PUT', body: saveBody(changed) });
      saves = [...saves, { id: changed.id, change, until: Date.now() + LATE_MS }];
      return readListing(token).catch(() => changed);
    });
    lastSave = save.catch(() => {});
    return save;
  },
  // Made once more, it would change nothing.
  async find() {
    const now = await readListing(token);
    return isSame(change(now), now) && now;
  },
});

/** Deletes the listing and its photos. The account stays. */
export const discardDraft = (token: Token): Change => ({
  async send() {
    await escortsRequest('/v1/provider/profile', { token, method: 'DELETE' });
    // The next listing may have the same id.
    saves = [];
  },
  find: async () => (await getMe(token)).providerStatus === 'none',
});

export const startApplication = (token: Token, application: Application): Change => ({
  send: () => post(token, '/v1/provider/application', application),
  find: async () => (await getMe(token)).providerStatus !== 'none',
});

/** Sends the listing to the reviewers, and answers its status then. */
export const submitProfile = (token: Token): Change<ProviderStatus> => ({
  async send() {
    const answer = await escortsRequest<Wire | null>('/v1/provider/profile/submit', { token, method: 'POST' });
    const { status } = (answer?.profile ?? answer ?? {}) as Wire;
    return textOf(status) || 'pending_approval';
  },
  async find() {
    const { providerStatus: status } = await getMe(token);
    return status !== 'none' && !isDraft(status) && status;
  },
});

export const setPaused = (token: Token, paused: boolean): Change<{ paused: boolean }> => ({
  async send() {
    const answer = await escortsRequest<Wire | null>('/v1/provider/pause', { token, method: 'POST', body: { paused } });
    return { paused: answer?.paused === undefined ? paused : answer.paused === true };
  },
  find: async () => (await readListing(token)).paused === paused && { paused },
});

export async function getAvailability(token: Token): Promise<WorkingHoursWindow[]> {
  const answer = await escortsRequest<Wire | null>('/v1/provider/availability', { token });
  return recordsIn(answer?.windows).map(({ day_of_week, start_time, end_time }) => ({
    dayOfWeek: Number(day_of_week),
    startTime: textOf(start_time),
    endTime: textOf(end_time),
  }));
}

/** The windows in one order and form: the back end adds seconds to their times. */
const inOneForm = (windows: readonly WorkingHoursWindow[]) =>
  windows
    .map(({ dayOfWeek, startTime, endTime }) => `${dayOfWeek} ${startTime.slice(0, 5)} ${endTime.slice(0, 5)}`)
    .sort()
    .join();

export const saveWorkingHours = (token: Token, windows: WorkingHoursWindow[]): Change => ({
  send: () => escortsRequest('/v1/provider/availability', { token, method: 'PUT', body: { windows } }),
  find: async () => inOneForm(await getAvailability(token)) === inOneForm(windows),
});

/** An answer that does not say whether the badge is on fails: it would read as off. */
export async function getLive(token: Token): Promise<LiveState> {
  const { live, expiresAt } = (await escortsRequest<LiveState | null>('/v1/provider/live', { token })) ?? {};
  const isOn = live === undefined ? Boolean(expiresAt) : live;
  if (live === undefined && !isOn) throw unreadable();
  return { live: isOn, expiresAt };
}

/** Shows the badge, or makes it last longer than `before`, which is how it was last known. */
export const setLive = (token: Token, before: LiveState | undefined): Change<LiveState> => ({
  send: async () => ({
    live: true,
    ...(await escortsRequest<LiveState | null>('/v1/provider/live', { token, method: 'POST' })),
  }),
  async find() {
    const now = await getLive(token);
    return before !== undefined && now.live && now.expiresAt !== before.expiresAt && now;
  },
});

export const endLive = (token: Token): Change<LiveState> => ({
  send: () => post(token, '/v1/provider/live/end').then(() => ({ live: false })),
  async find() {
    const now = await getLive(token);
    return !now.live && now;
  },
});

export async function getCounts(token: Token): Promise<ListingCounts> {
  const counts = await escortsRequest<Wire | null>('/v1/provider/counts', { token });
  if (!counts) throw unreadable();
  return { views: Number(counts.views) || 0, saves: Number(counts.saves) || 0 };
}

const mediaPath = (id: string) => `/v1/provider/media/${encodeURIComponent(id)}`;

export async function getMedia(token: Token): Promise<ListingMedia[]> {
  return (await getList(token, '/v1/provider/media', 'media')).map(mediaFrom);
}

const setMediaPosition = (token: Token, id: string, position: number): Change => ({
  send: () => escortsRequest(mediaPath(id), { token, method: 'PUT', body: { position } }),
  find: async () => (await getMedia(token)).some((item) => item.id === id && item.position === position),
});

/** Puts the photos into this order. `media` is what the listing holds; the answer is the same as it is placed then. */
export const orderMedia = (
  token: Token,
  media: readonly ListingMedia[],
  ids: readonly string[],
): Change<readonly ListingMedia[]> => ({
  async send() {
    const photos = ids.flatMap((id) => media.find((item) => item.id === id) ?? []);
    const calls = reorderCalls(photos);
    // One lost answer must not leave half an order.
    for (const { id, position } of calls) await answerOf(settle(setMediaPosition(token, id, position)));
    const placed = new Map(calls.map(({ id, position }) => [id, position]));
    return media.map((item) => ({ ...item, position: placed.get(item.id) ?? item.position }));
  },
});

export const deleteMedia = (token: Token, id: string): Change => ({
  send: () => escortsRequest(mediaPath(id), { token, method: 'DELETE' }),
  find: async () => (await getMedia(token)).every((item) => item.id !== id),
});
