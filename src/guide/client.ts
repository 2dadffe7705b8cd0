import { API_BASE_URL, apiRequest } from '#/api/client';
import { ApiError, answerError, fetchWithTimeout, networkError } from '#/api/http';
import type { LanguageId } from '#/i18n';

export const GUIDE_HTML_TIMEOUT_MS = 30000;

export interface TourVideo {
  /** The video element plays it directly, without a token. */
  url: string;
  durationSeconds: number;
}

/** Whether the launcher invites this user to the tour; the back end remembers who has seen it. */
export const getTourCard = (token: string) => apiRequest<{ show?: boolean }>('/guide/tour-card', { token });

export const dismissTourCard = (token: string) => apiRequest('/guide/tour-card/dismiss', { method: 'POST', token });

export const getTourVideo = (token: string, lang: LanguageId) =>
  apiRequest<TourVideo>(`/guide/tour-video?lang=${encodeURIComponent(lang)}`, { token });

/** The written guide as one HTML page, in a single long attempt: it is much larger than any other answer. */
export async function getGuideHtml(token: string, lang: LanguageId): Promise<string> {
  const answer = await fetchWithTimeout(
    `${API_BASE_URL}/guide/html?lang=${encodeURIComponent(lang)}`,
    { headers: { Authorization: `Bearer ${token}` } },
    GUIDE_HTML_TIMEOUT_MS,
  ).catch((error) => {
    throw networkError(error);
  });
  if (answer.ok) return answer.text;
  const { isFromBackEnd } = answerError(answer.status, answer.text);
  throw new ApiError(answer.status, `Request failed (${answer.status})`, undefined, undefined, isFromBackEnd);
}
