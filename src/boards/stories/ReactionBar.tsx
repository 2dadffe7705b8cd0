import { ScrollView, Text, View } from 'react-native';
import { accentTint } from '#/ui/frame';
import { TouchLayer } from '#/ui/parts/TouchLayer';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import type { ReactionConfig } from './client';

export const REACTION_BAR_HEIGHT = 48;

interface Props {
  reactions: readonly ReactionConfig[];
  counts: Record<string, number>;
  myReaction: string | null;
  onReact(key: string): void;
}

/** One pill for each reaction on offer, with how often it was given. */
export function ReactionBar({ reactions, counts, myReaction, onReact }: Props) {
  const styles = useStyles();
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.bar}
      contentContainerStyle={styles.reactions}
    >
      {reactions.map(({ key, emoji, label }) => {
        const isMine = key === myReaction;
        const count = Object.hasOwn(counts, key) ? Number(counts[key]) : 0;
        return (
          <View key={key} style={styles.reaction}>
            <View style={[styles.pill, isMine && styles.mine]}>
              <Text aria-hidden style={styles.emoji}>
                {emoji}
              </Text>
              {count > 0 && <Text style={[styles.count, isMine && styles.myCount]}>{count}</Text>}
            </View>
            <TouchLayer label={isMine ? `${label}, selected` : label} onPress={() => onReact(key)} />
          </View>
        );
      })}
    </ScrollView>
  );
}

const useStyles = themedStyles((theme) => ({
  /** It scrolls out to the edges of its card. */
  bar: { marginHorizontal: -spacing.md },
  reactions: { gap: 6, paddingHorizontal: spacing.md },
  /** The touch target is higher than the pill. */
  reaction: { height: REACTION_BAR_HEIGHT, justifyContent: 'center' },
  pill: {
    minWidth: 44,
    minHeight: 34,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: spacing.sm,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.pill,
  },
  mine: { borderColor: theme.accent, backgroundColor: accentTint(theme.accent) },
  emoji: { ...typography.body, lineHeight: 22 },
  count: { ...typography.small, lineHeight: 19, fontVariant: ['tabular-nums'], color: theme.textSecondary },
  myCount: { fontWeight: '600', color: theme.accent },
}));
