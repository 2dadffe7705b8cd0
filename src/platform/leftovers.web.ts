/** A page's files are memory, which the browser frees with the page. */
export async function removeLeftovers(_isSignedIn: boolean): Promise<void> {}
export function removeWebsiteData(): void {}
