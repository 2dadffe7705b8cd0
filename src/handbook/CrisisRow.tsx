/*
 * Draws a labelled row that leads to the crisis card and reports a press through onPress. It has
 * no state and its words are written out here, so it can be drawn while documents are loading or
 * after loading has failed. Its fixed place comes from the parent, which must put it after the
 * scroll view and not inside it, as Home and Library do.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { CRISIS_RED } from './documents';
import { GroupLabel } from './GroupLabel';
import { SERIF } from './look';

/** Opens the crisis card. It is fixed below the list, so it is visible before any document has loaded. */
export function CrisisRow({ onPress }: { onPress(): void }) {
  const styles = useStyles();
  // The badge and the arrow are hidden from screen readers, so the button is announced by its two
  // lines of text, without a stray exclamation mark.
  return (
    <View style={styles.foot}>
      <GroupLabel text="EMERGENCY" />
      <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.row, pressed && styles.pressed]}>
        <View style={styles.badge} aria-hidden>
          <Text style={styles.mark}>!</Text>
        </View>
        <View style={styles.words}>
          <BalancedText style={styles.title}>If you are in danger right now</BalancedText>
          <BalancedText style={styles.line}>The crisis card. Built into the app, no signal needed.</BalancedText>
        </View>
        <Ionicons aria-hidden name="arrow-forward" size={20} color={CRISIS_RED} />
      </Pressable>
    </View>
  );
}

/**
 * The row has a minimum height, not a fixed one, so it can grow when large system text wraps.
 * `words` takes the width that the badge and the arrow leave over, which makes long lines wrap
 * instead of pushing the arrow out.
 */
const useStyles = themedStyles((theme) => ({
  foot: { paddingHorizontal: spacing.lg, paddingBottom: 8, borderTopWidth: 1, borderColor: theme.border },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 64,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: 'rgba(228,86,110,0.4)',
    backgroundColor: 'rgba(228,86,110,0.06)',
  },
  pressed: { opacity: 0.7 },
  badge: {
    width: 28,
    height: 28,
    borderRadius: radius.md,
    borderWidth: 1.5,
    borderColor: CRISIS_RED,
    alignItems: 'center',
    justifyContent: 'center',
  },
  mark: { fontSize: 16, fontWeight: '700', color: CRISIS_RED },
  words: { flex: 1, gap: 2 },
  title: { fontFamily: SERIF, fontSize: 14.5, lineHeight: 20, fontWeight: '600', color: theme.textPrimary },
  line: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
}));
