/** The phone's language tag, as its date and time formatting resolves it ("pt-BR"). */
export const localeTag = (): string => new Intl.DateTimeFormat().resolvedOptions().locale;

/** A page says which language it speaks; a phone's window has no such mark. */
export function markLanguage(_language: string) {}
