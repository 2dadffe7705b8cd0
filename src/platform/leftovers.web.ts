/** A page's files are memory, which the browser frees with the page. */
export const cacheEntries = {
  names: async (): Promise<string[]> => [],
  async remove(_name: string): Promise<void> {},
};
export function removeWebsiteData(): void {}
