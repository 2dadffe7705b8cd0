import { useState } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View } from 'react-native';
import { ChevronIcon } from '../../ui/icons';
import { themedStyles } from '../../ui/ThemeProvider';

/** Nobody writes more at once, but anybody can send a million characters, whose drawing takes a phone seconds. */
const STEP = 10_000;

interface Props {
  text: string;
  color: string;
  style: StyleProp<TextStyle>;
}

/** What somebody wrote. The rest of an endless text opens step by step. */
export function LongText({ text, color, style }: Props) {
  const styles = useStyles();
  const [shown, setShown] = useState(STEP);
  const isCut = text.length > shown;
  return (
    <>
      <Text style={[style, { color }]}>{isCut ? `${beginningOf(text, shown)}…` : text}</Text>
      {isCut && (
        <Pressable role="button" aria-label="Show more" onPress={() => setShown(shown + STEP)} style={styles.more}>
          <View style={styles.down}>
            <ChevronIcon color={color} size={18} />
          </View>
        </Pressable>
      )}
    </>
  );
}

/** Without half a character at its end. */
export const beginningOf = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\ud800-\udbff]$/, '');

const useStyles = themedStyles(() => ({
  more: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  down: { transform: [{ rotate: '90deg' }] },
}));
