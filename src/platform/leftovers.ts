import { cacheFolder, documentFolder, phoneFolder } from './phoneFiles';

/** Cookies and stored values of web sites that were open inside the app. */
const WEB_SITES = 'app_webview';

/** What picking, cropping, recording and sharing leave behind, and what libraries keep for a while. */
export const cacheEntries = {
  names: async (): Promise<string[]> =>
    cacheFolder()
      .list()
      .map(({ name }) => name),
  async remove(name: string): Promise<void> {
    cacheFolder()
      .list()
      .find((entry) => entry.name === name)
      ?.delete();
  },
};

/** Only before the first web page of this start: an open one keeps its files. */
export async function removeWebsiteData(): Promise<void> {
  const folder = phoneFolder(documentFolder(), '..', WEB_SITES);
  if (folder.exists) folder.delete();
}
