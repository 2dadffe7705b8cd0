import { Text, View } from 'react-native';
import { themedStyles, typography } from '#/ui/theme';

/** The count as a badge shows it; nothing at 0. */
export const badgeText = (count: number): string | null => (count > 99 ? '99+' : count > 0 ? String(count) : null);

/** Sits on the top right corner of what it counts for. */
export function CountBadge({ count }: { count: number }) {
  const styles = useStyles();
  const text = badgeText(count);
  return (
    text && (
      <View style={styles.badge}>
        <Text style={styles.count} allowFontScaling={false}>
          {text}
        </Text>
      </View>
    )
  );
}

const useStyles = themedStyles((theme) => ({
  badge: {
    position: 'absolute',
    top: -4,
    left: '60%',
    minWidth: 18,
    height: 18,
    paddingHorizontal: 5,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  count: { ...typography.tiny, lineHeight: 15, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.white },
}));
