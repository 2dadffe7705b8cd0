export const localeTag = (): string => navigator.language;

export function markLanguage(language: string) {
  document.documentElement.lang = language;
}
