import { type StyleProp, Text, type TextStyle } from 'react-native';
import { LANGUAGES } from './languages';

const entryOf = ({ id, native: name, flag, voice }: (typeof LANGUAGES)[number]) => ({ id, name, flag, voice });

/** The languages as the first page and the guide offer them. */
export const GUIDE_LANGUAGES = LANGUAGES.map(entryOf);

export const guideLanguage = (id?: string | null) =>
  entryOf(LANGUAGES.find((language) => language.id === id) ?? LANGUAGES[0]);

export function FlagGlyph({ flag, style }: { id: string; flag: string; style?: StyleProp<TextStyle> }) {
  return (
    <Text aria-hidden numberOfLines={1} style={style}>
      {flag}
    </Text>
  );
}
