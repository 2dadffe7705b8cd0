import { fetchWithTimeout, parseJson } from '#/api/http';
import { config } from '#/base/config';
import { decodeResult, type LookupVerdict } from './verdictCode';

export const LOOKUP_GATEWAY_URL = `${config.lookupUrl}/gateway`;
/** Without one there are no lookups. */
export const LOOKUP_APP_KEY = config.lookupAppKey ?? '';
export const LOOKUP_MAX_NUMBERS = 50;
export const LOOKUP_TIMEOUT_MS = 12000;

/** The verdicts on up to 50 numbers in E.164 form. A number without one is not in the map. */
export async function lookupBatch(appKey: string, numbers: readonly string[]): Promise<Map<string, LookupVerdict>> {
  const verdicts = new Map<string, LookupVerdict>();
  if (!appKey || numbers.length === 0) return verdicts;

  const asked = numbers.slice(0, LOOKUP_MAX_NUMBERS);
  const answer = await fetchWithTimeout(
    LOOKUP_GATEWAY_URL,
    {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'X-App-Key': appKey },
      body: JSON.stringify({ numbers: asked }),
    },
    LOOKUP_TIMEOUT_MS,
  );
  if (!answer.ok) throw new Error(`lookup -> ${answer.status}`);
  const { results } = (parseJson(answer.text) ?? {}) as { results?: unknown };
  if (!Array.isArray(results) || results.length !== asked.length) throw new Error('lookup -> shape');

  asked.forEach((number, index) => {
    const verdict = decodeResult(results[index]);
    if (verdict) verdicts.set(number, verdict);
  });
  return verdicts;
}

/** The verdicts on any number of different numbers: on every one of them, or the call fails. */
export async function lookupAll(numbers: readonly string[]): Promise<Map<string, LookupVerdict>> {
  const verdicts = new Map<string, LookupVerdict>();
  if (numbers.length > 0 && !LOOKUP_APP_KEY) throw new Error('lookup_unavailable');
  for (let start = 0; start < numbers.length; start += LOOKUP_MAX_NUMBERS) {
    const chunk = numbers.slice(start, start + LOOKUP_MAX_NUMBERS);
    const answers = await lookupBatch(LOOKUP_APP_KEY, chunk);
    for (const number of chunk) {
      const verdict = answers.get(number);
      if (!verdict) throw new Error('lookup_incomplete');
      verdicts.set(number, verdict);
    }
  }
  return verdicts;
}
