import { useState } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View } from 'react-native';
import { ChevronIcon } from '../../ui/icons';
import { themedStyles } from '../../ui/ThemeProvider';

/** Far more than people write at once. Drawing a text of a million characters would take seconds. */
const STEP = 10_000;

interface Props {
  text: string;
  color: string;
  style: StyleProp<TextStyle>;
}

/** The text of a message. Of a huge one, a button shows the next part. */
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

/** The first part of a text; a character of two code units is not cut in half. */
export const beginningOf = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\ud800-\udbff]$/, '');

const useStyles = themedStyles(() => ({
  more: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  down: { transform: [{ rotate: '90deg' }] },
}));
