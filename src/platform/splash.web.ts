/** A page has no splash of the platform's own. */
export function keepSplash(): void {}

export function hideSplash(): void {}
