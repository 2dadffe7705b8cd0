import { Pressable, Text } from 'react-native';
import { typography } from '#/ui/theme';
import { themedStyles } from '../ui/ThemeProvider';

/** Lies over the microphone, `right` points from the row's end where it is not centred in its place. */
export function SendButton({ right, onPress }: { right?: number; onPress: () => void }) {
  const styles = useStyles();
  return (
    <Pressable role="button" aria-label="Send" onPress={onPress} style={[styles.button, { right }]}>
      <Text aria-hidden style={styles.arrow}>
        ➤
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  button: {
    position: 'absolute',
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  arrow: { ...typography.h3, fontWeight: '400', color: theme.accentInk },
}));
