import { useDeferredValue, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { MoreButton } from '../parts/MoreButton';
import type { OveloPost, ReactionConfig } from './client';
import { REACTION_BAR_HEIGHT, ReactionBar } from './ReactionBar';
import { previewOf, relativeTime } from './rules';

interface Props {
  /** The age on the card is worked out for the time of its load. */
  story: OveloPost & { loadedAt: number };
  offered: readonly ReactionConfig[];
  onReact(story: OveloPost, key: string): void;
  onReport(story: OveloPost): void;
}

const CARD_HOLD_MS = 350;

/** One story. */
export function PostCard({ story, offered, onReact, onReport }: Props) {
  const styles = useStyles();
  const t = useT();
  const [isUnfolded, setUnfolded] = useState(false);
  // The text is drawn first, since it decides the card's height. The rest is deferred, which keeps scrolling smooth.
  const isWhole = useDeferredValue(true, false);
  const preview = previewOf(story.body);

  return (
    // A long press does the same as the card's first button, so the card itself is no button for screen readers.
    <Pressable
      accessible={false}
      tabIndex={-1}
      delayLongPress={CARD_HOLD_MS}
      onLongPress={() => onReport(story)}
      style={styles.card}
    >
      <View style={styles.head}>
        {isWhole && (
          <>
            <Text style={styles.name} numberOfLines={1}>
              {story.username}
            </Text>
            <Text style={styles.age}>{relativeTime(story.created_at, story.loadedAt)}</Text>
            <View style={styles.more}>
              <MoreButton onPress={() => onReport(story)} />
            </View>
          </>
        )}
      </View>
      <Text style={styles.body}>{isUnfolded ? story.body : (preview ?? story.body)}</Text>
      {preview && (
        <TextLink
          label={t(isUnfolded ? 'feed.show_less' : 'feed.read_more')}
          align="flex-start"
          onPress={() => setUnfolded(!isUnfolded)}
        />
      )}
      {isWhole ? (
        <ReactionBar
          reactions={offered}
          counts={story.reaction_counts ?? {}}
          myReaction={story.my_reaction ?? null}
          onReact={(key) => onReact(story, key)}
        />
      ) : (
        <View style={styles.reactionsToCome} />
      )}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    marginBottom: 12,
    paddingHorizontal: spacing.md,
    paddingBottom: spacing.sm,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  head: { height: 48, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  name: { flex: 1, ...typography.bodyBold, lineHeight: 22, color: theme.textSecondary },
  age: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  more: { marginRight: -14 },
  body: { marginBottom: spacing.xs, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  reactionsToCome: { height: REACTION_BAR_HEIGHT },
}));
