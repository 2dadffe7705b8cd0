import { createHandoffClient } from '#/api/handoffSession';
import { ApiError, answerError, DEFAULT_TIMEOUT_MS, unreadable, withTimeLimit } from '#/api/http';
import { type Change, newEntry } from '#/api/outcome';
import { isRecord, recordsIn, textOf, type Wire } from '#/api/records';
import { config } from '#/base/config';
import { bytesToBase64, bytesToUtf8 } from '#/platform/crypto';
import { fetchUncached } from '#/platform/fetch';
import { appendFile } from '#/platform/files';
import { reportFrom, searchFrom, updateFrom } from './records';
import type { IdentifierType } from './vocabulary';

export const CAVEO_BASE = config.caveoUrl;

const DEFAULT_LIFE_SECONDS = 1800;

const client = createHandoffClient({
  targetApp: 'caveo',
  name: 'Caveo',
  baseUrl: CAVEO_BASE,
  handoffPath: '/auth/handoff',
  handoffBody: (token) => ({ token }),
  readSession: ({ sessionToken, expiresInSeconds }) => ({
    token: sessionToken,
    expiresAtMs: Date.now() + Number(expiresInSeconds ?? DEFAULT_LIFE_SECONDS) * 1000,
  }),
  pauseMs: 1200,
  failure: (status, message, code) => new ApiError(status, message, undefined, code),
  errorOf: answerError,
});

/** One call of the client-report back end: resolves with its JSON answer or null, rejects with `ApiError`. */
export const caveoRequest = client.request;

/** Signs in to the client-report back end ahead of the first search, unless there is a session. */
export const getCaveoSession = client.getSession;

export interface ReportUpdate {
  id: string;
  createdAt: string;
  note: string;
}

export interface ClientReport {
  id: string;
  /** Anything but "green" is a warning. */
  flagType: string;
  category: string;
  categories: string[];
  identifierType: string;
  valueNormalized: string;
  location?: string;
  incidentDate?: string;
  incidentTime?: string;
  details?: string;
  photoUrls: string[];
  /** Only where one report has been asked for. */
  updates: ReportUpdate[];
  createdAt: string;
}

export interface ReportPage {
  reports: ClientReport[];
  hasMore: boolean;
}

export interface FlagCounts {
  redFlagCount: number;
  greenFlagCount: number;
}

export interface SearchResult extends FlagCounts {
  /** How the back end has read the search. */
  type: string;
  redFlags: ClientReport[];
  greenFlags: ClientReport[];
}

export interface SearchLogEntry {
  type: string;
  valueNormalized: string;
  createdAt: string;
  /** Anything but "flagged" counts as clear. */
  outcome: string;
  reportCount: number;
}

export interface ReportPhoto {
  uri: string;
  type: string;
  fileName: string;
}

export interface RedFlagInput {
  identifierType: IdentifierType;
  identifierValue: string;
  category: string;
  location?: string;
  incidentDate?: string;
  incidentTime?: string;
  details?: string;
  photos: ReportPhoto[];
}

export interface GreenFlagInput {
  identifierType: IdentifierType;
  identifierValue: string;
  categories: string[];
  location: string;
  incidentDate: string;
  incidentTime: string;
  details: string;
}

type Token = string | null;

/** Finds a flag that is newer than those of its colour that the member has seen. */
const newFlag = (token: Token, flagType: 'red' | 'green', known: readonly ClientReport[] | undefined) =>
  newEntry(known, async () => {
    const { reports } = await getMyReports(token, flagType);
    return reports.filter(({ createdAt }) => known?.every((flag) => flag.createdAt < createdAt));
  });

/** `known`: the member's latest red flags, where they have loaded. */
export const createReport = (
  token: Token,
  { photos, ...fields }: RedFlagInput,
  known?: readonly ClientReport[],
): Change => ({
  async send() {
    const body = new FormData();
    for (const [name, value] of Object.entries(fields)) if (value) body.append(name, value);
    for (const { uri, type, fileName } of photos) await appendFile(body, 'photos', { uri, type, name: fileName });
    return caveoRequest('/reports', { method: 'POST', token, body });
  },
  find: newFlag(token, 'red', known),
});

/** `known`: the member's latest green flags, where they have loaded. */
export const createGreenFlag = (token: Token, body: GreenFlagInput, known?: readonly ClientReport[]): Change => ({
  send: () => caveoRequest('/reports/green', { method: 'POST', token, body }),
  find: newFlag(token, 'green', known),
});

const reportPath = (id: string) => `/reports/${encodeURIComponent(id)}`;

export const addReportUpdate = (
  token: Token,
  { id, updates }: Pick<ClientReport, 'id' | 'updates'>,
  note: string,
): Change<ReportUpdate> => ({
  async send() {
    const body = { note };
    const answer = await caveoRequest<Wire | null>(`${reportPath(id)}/updates`, { method: 'POST', token, body });
    return updateFrom({ note, createdAt: new Date().toISOString(), ...answer });
  },
  find: newEntry(updates, async () => (await getReportById(token, id)).updates),
});

/** Asks a moderator. `isNew` is false where the member had asked for this report before. */
export const requestWithdrawal = (token: Token, id: string, reason: string): Change<{ isNew: boolean }> => ({
  send: () =>
    caveoRequest(`${reportPath(id)}/withdrawal`, { method: 'POST', token, body: { reason } }).then(
      () => ({ isNew: true }),
      (error: ApiError) => {
        if (error.status !== 409) throw error;
        return { isNew: false };
      },
    ),
});

const hasCounts = <Answer extends Partial<FlagCounts>>(answer: Answer | null): answer is Answer & FlagCounts =>
  [answer?.redFlagCount, answer?.greenFlagCount].every(Number.isInteger);

/** Fails on an answer without the list that was asked for, which would read as an empty one. */
function listIn(answer: unknown): Wire[] {
  if (!Array.isArray(answer)) throw unreadable();
  return recordsIn(answer);
}

export async function getMyReports(
  token: Token,
  flagType?: 'red' | 'green',
  limit = 20,
  offset = 0,
): Promise<ReportPage> {
  const path = `/reports/mine?limit=${limit}&offset=${offset}${flagType ? `&flagType=${flagType}` : ''}`;
  const answer = await caveoRequest<Wire | null>(path, { token });
  return { reports: listIn(answer?.reports).map(reportFrom), hasMore: answer?.hasMore === true };
}

export async function getReportById(token: Token, id: string): Promise<ClientReport> {
  const report = await caveoRequest<unknown>(reportPath(id), { token });
  if (!isRecord(report)) throw unreadable();
  return reportFrom(report);
}

/** Fails on an answer without both counts, which the page could not show. */
export async function getMyFlagCounts(token: Token): Promise<FlagCounts> {
  const answer = await caveoRequest<Partial<FlagCounts> | null>('/users/me', { token });
  if (!hasCounts(answer)) throw unreadable();
  return answer;
}

export const getSearchHistory = async (token: Token): Promise<SearchLogEntry[]> =>
  listIn(await caveoRequest('/search/history', { token })).map(searchFrom);

type SearchAnswer = FlagCounts & { type: unknown; redFlags: unknown[]; greenFlags: unknown[] };

const isWhole = (answer: Partial<SearchAnswer> | null): answer is SearchAnswer =>
  hasCounts(answer) && [answer.redFlags, answer.greenFlags].every(Array.isArray);

/** Fails on half an answer, which would read as "nothing reported". */
export async function searchIdentifier(token: Token, type: string, value: string): Promise<SearchResult> {
  const path = `/search/${encodeURIComponent(type)}/${encodeURIComponent(value)}`;
  const answer = await caveoRequest<Partial<SearchAnswer> | null>(path, { token });
  if (!isWhole(answer)) throw unreadable();
  return {
    type: textOf(answer.type) || type,
    redFlags: recordsIn(answer.redFlags).map(reportFrom),
    greenFlags: recordsIn(answer.greenFlags).map(reportFrom),
    // Where the count and the list differ, whichever warns is believed.
    redFlagCount: Math.max(answer.redFlagCount, answer.redFlags.length),
    greenFlagCount: answer.greenFlagCount,
  };
}

const PNG_START = [0x89, 0x50, 0x4e, 0x47];
/** The closing chunk. A phone hands out half a picture as a whole one when the line breaks. */
const PNG_END = [0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82];
const isWholePng = (bytes: Uint8Array) =>
  PNG_START.every((byte, index) => bytes[index] === byte) &&
  PNG_END.every((byte, index) => bytes[bytes.length - PNG_END.length + index] === byte);

/** Has a warning card drawn. Each card counts towards a daily limit, so nothing is sent twice by itself. */
export async function createShareCard(token: Token, type: string, value: string): Promise<{ base64: string }> {
  const { status, bytes } = await client.withSession(token, (session) =>
    withTimeLimit(DEFAULT_TIMEOUT_MS, async (signal) => {
      const response = await fetchUncached(`${CAVEO_BASE}/share/card`, {
        method: 'POST',
        headers: { Authorization: `Bearer ${session}`, 'Content-Type': 'application/json' },
        body: JSON.stringify({ type, value }),
        limitMs: DEFAULT_TIMEOUT_MS,
        signal,
      });
      const body = await response.arrayBuffer().catch(() => new ArrayBuffer(0));
      return { status: response.status, bytes: new Uint8Array(body) };
    }).catch(() => {
      throw new ApiError(0, 'Could not reach Caveo. Check your connection and try again.');
    }),
  );
  if (status < 200 || status > 299) throw answerError(status, bytesToUtf8(bytes));
  if (!isWholePng(bytes)) throw new ApiError(0, 'Could not read the card image.');
  return { base64: bytesToBase64(bytes) };
}
