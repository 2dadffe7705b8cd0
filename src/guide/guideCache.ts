import { inBackground } from '#/base/inBackground';
import { APP_VERSION } from '#/base/version';
import type { LanguageId } from '#/i18n';
import { storage } from '#/platform/storage';

export const GUIDE_CACHE_MAX_CHARS = 1800000;
const PREFIX = 'guide.html:';

const keyOf = (lang: LanguageId) => `${PREFIX}${lang}:${APP_VERSION}` as const;

export async function readGuideHtmlCache(lang: LanguageId): Promise<string | null> {
  try {
    return await storage.get(keyOf(lang));
  } catch {
    inBackground(storage.remove(keyOf(lang)));
    return null;
  }
}

/**
 * Keeps one guide on the phone: the last one fetched, for the running version of the app. A phone hands out half a page as
 * a whole one when the line breaks, and what is kept is never fetched again.
 */
export async function writeGuideHtmlCache(lang: LanguageId, html: string): Promise<void> {
  if (!/<\/html>/i.test(html)) return;
  try {
    const own = keyOf(lang);
    const isKept = html.length <= GUIDE_CACHE_MAX_CHARS;
    const old = (await storage.names()).filter((key) => key.startsWith(PREFIX) && !(isKept && key === own));
    await Promise.all(old.map(storage.remove));
    if (isKept) await storage.set(own, html);
  } catch {
    // The next opening fetches it again.
  }
}
