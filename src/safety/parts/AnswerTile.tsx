import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { useSaid } from '#/ui/reader';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  label: string;
  /** Absent where there is nothing to act on. */
  onPress?: () => void;
  /** What a screen reader adds where there is nothing to act on. */
  whyNot?: string;
  /** What the user has answered. */
  isChosen?: boolean;
  /** In a drawing of the page. */
  isSmall?: boolean;
}

/** One way to answer a colleague's alarm, on the red ground of its page. */
export function AnswerTile({ icon, label, onPress, whyNot, isChosen = false, isSmall = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  useSaid(isChosen && label);
  const ink = isChosen ? theme.dangerInk : theme.danger;
  return (
    <Pressable
      role="button"
      aria-label={isChosen ? `✓ ${label}` : [label, !onPress && whyNot].filter(Boolean).join(': ')}
      disabled={!onPress}
      needsOffscreenAlphaCompositing
      onPress={onPress}
      style={({ pressed }) => [
        styles.tile,
        isChosen && styles.chosen,
        pressed && styles.pressed,
        !onPress && styles.off,
      ]}
    >
      <View aria-hidden>
        <Ionicons name={isChosen ? 'checkmark-circle' : icon} size={28} color={ink} />
        {!onPress && (
          <View
            style={[
              styles.stroke,
              { backgroundColor: ink, transform: [{ rotate: icon === 'call' ? '-45deg' : '45deg' }] },
            ]}
          />
        )}
      </View>
      <Text style={[styles.label, isSmall && styles.smallLabel, { color: ink }]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  tile: {
    flexGrow: 1,
    minHeight: 84,
    gap: 6,
    paddingVertical: 12,
    // Under large letters a phone would tear a word that is wider than its room.
    paddingHorizontal: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    borderWidth: 2,
    borderColor: 'transparent',
    backgroundColor: theme.dangerInk,
  },
  chosen: { borderColor: theme.dangerInk, backgroundColor: 'rgba(0,0,0,0.32)' },
  pressed: { opacity: 0.6 },
  off: { opacity: 0.5 },
  /** Crosses out what cannot be done, against the run of the sign. Its edge has the tile's colour. */
  stroke: {
    position: 'absolute',
    top: 11,
    left: -4,
    width: 36,
    height: 7,
    borderWidth: 2,
    borderColor: theme.dangerInk,
  },
  smallLabel: { fontSize: typography.small.fontSize },
  label: { ...typography.body, fontWeight: '700', textAlign: 'center' },
}));
