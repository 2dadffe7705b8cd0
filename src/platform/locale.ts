/** The phone's language tag, as its date and time formatting resolves it ("pt-BR"). */
export const localeTag = (): string => new Intl.DateTimeFormat().resolvedOptions().locale;

/** Sets the page's language in the browser. A phone has nothing to set. */
export function markLanguage(_language: string) {}
