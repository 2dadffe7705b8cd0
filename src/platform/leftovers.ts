import { cacheFolder, documentFolder, phoneFolder } from './phoneFiles';

/** Reports of crashes wait here until they are sent. */
const CRASH_REPORTS = 'sentry';
/** What the toolkit keeps of pictures from the network. */
const PICTURES = 'image_cache';
/** Cookies and stored values of web sites that were open inside the app. */
const WEB_SITES = 'app_webview';

/** What cannot be deleted now is tried again at the next start. */
function remove(entry: { delete(): void }) {
  try {
    entry.delete();
  } catch {
    // Gone already, or in use.
  }
}

/**
 * Deletes what picking, cropping, recording and sharing have left in the cache, also when the app was ended meanwhile.
 * Without a session, pictures from the network go, too.
 */
export async function removeLeftovers(isSignedIn: boolean): Promise<void> {
  const kept = isSignedIn ? [CRASH_REPORTS, PICTURES] : [CRASH_REPORTS];
  for (const entry of cacheFolder().list()) {
    if (!kept.includes(entry.name)) remove(entry);
  }
}

/** Only before the first web page of this start: an open one keeps its files. */
export const removeWebsiteData = (): void => remove(phoneFolder(documentFolder(), '..', WEB_SITES));
