import { type StyleProp, Text, type TextStyle } from 'react-native';
import type { LanguageId } from './languages';

interface GuideLanguageEntry {
  id: LanguageId;
  /** The language in its own name. */
  name: string;
  flag: string;
  /** Who narrates the guided tour in it. */
  voice: string;
}

const english: GuideLanguageEntry = { id: 'en', name: 'English', flag: '🇬🇧', voice: 'Wren' };

export const GUIDE_LANGUAGES: readonly GuideLanguageEntry[] = [
  english,
  { id: 'pt', name: 'Português', flag: '🇧🇷', voice: 'Lina' },
  { id: 'es', name: 'Español', flag: '🇪🇸', voice: 'Sol' },
  { id: 'th', name: 'ไทย', flag: '🇹🇭', voice: 'Mali' },
];

export const guideLanguage = (id?: string | null): GuideLanguageEntry =>
  GUIDE_LANGUAGES.find((language) => language.id === id) ?? english;

export function FlagGlyph({ flag, style }: { id: string; flag: string; style?: StyleProp<TextStyle> }) {
  return (
    <Text aria-hidden numberOfLines={1} style={style}>
      {flag}
    </Text>
  );
}
