/*
 * Maps a refused card to the text that explains it. Status and message must both fit, and whatever
 * fits no entry gives null, which leaves the wording to the caller.
 */
import { ApiError } from '#/api/http';
import type { TextKey } from '#/i18n';

/** The refusals of a warning card that the app explains in the member's language. */
export const SHARE_CARD_REFUSALS: readonly { status: number; message: RegExp; key: TextKey }[] = [
  { status: 403, message: /^Card sharing is not available yet\.?$/i, key: 'shareCard.err_off' },
  { status: 422, message: /^A card needs at least \d+ reports\.?$/i, key: 'shareCard.err_min_reports' },
  { status: 422, message: /time-waster-only/i, key: 'shareCard.err_time_waster' },
  { status: 429, message: /^You can create up to \d+ cards per day\.?$/i, key: 'shareCard.err_daily_limit' },
  { status: 429, message: /^Too many requests\b/i, key: 'shareCard.err_too_many' },
];

/**
 * The first fitting entry wins: 429 with "Too many requests, slow down" passes over the daily
 * limit and gives `shareCard.err_too_many`.
 */
export const shareCardRefusalKey = (error: unknown): TextKey | null =>
  (error instanceof ApiError &&
    SHARE_CARD_REFUSALS.find(({ status, message }) => status === error.status && message.test(error.message))?.key) ||
  null;
