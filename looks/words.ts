import { mainDictionary, messengerDictionary } from '../src/i18n/dictionaries/index.ts';

const PLACEHOLDER = /\{\w+\}/;

const literal = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** The values that make this text of a template, or null where it is another text. */
function valuesOf(template: string, text: string): string[] | null {
  if (template.replace(/\{\w+\}/g, '').trim().length < 3) return null;
  const pattern = template.split(PLACEHOLDER).map(literal).join('(.+)');
  return new RegExp(`^${pattern}$`).exec(text)?.slice(1) ?? null;
}

/**
 * The same text in whichever language the phone speaks. With dots at its end, it is the beginning of a name:
 * "Blocked people…". A number may stand before it, as in "2 Messages".
 */
export function inEveryLanguage(text: string): RegExp {
  const english = text.replace(/…$/, '');
  const texts = new Set([english]);
  for (const dictionary of [mainDictionary, messengerDictionary]) {
    for (const [key, template] of Object.entries(dictionary.en)) {
      const values = valuesOf(template, english);
      if (!values) continue;
      for (const translations of Object.values(dictionary)) {
        let place = 0;
        texts.add((translations[key] ?? template).replace(/\{\w+\}/g, () => values[place++] ?? ''));
      }
    }
  }
  return new RegExp(`^(\\d+ )?(${[...texts].map(literal).join('|')})${english === text ? '$' : ''}`);
}
