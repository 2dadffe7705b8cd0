import { cacheFolder, documentFolder, phoneFolder } from './phoneFiles';

/** Cookies and stored values of web sites that were open inside the app. */
const WEB_SITES = 'app_webview';

/** What is in use cannot be deleted now: the next start tries again. */
function remove(entry: { delete(): void } | undefined) {
  try {
    entry?.delete();
  } catch {
    // Gone already, or in use.
  }
}

export const cacheEntries = {
  names: async (): Promise<string[]> =>
    cacheFolder()
      .list()
      .map(({ name }) => name),
  remove: async (name: string): Promise<void> =>
    remove(
      cacheFolder()
        .list()
        .find((entry) => entry.name === name),
    ),
};

/** Only before the first web page of this start: an open one keeps its files. */
export const removeWebsiteData = (): void => remove(phoneFolder(documentFolder(), '..', WEB_SITES));
