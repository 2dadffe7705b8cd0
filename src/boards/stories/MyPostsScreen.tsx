import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { showSecureAlert } from '#/ui/modal';
import { EmptyState } from '#/ui/parts/EmptyState';
import { PageList } from '#/ui/parts/PageList';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import type { OveloPost } from './client';
import { OveloPage } from './OveloPage';
import { badgeOf, relativeTime } from './rules';
import { useMyPosts } from './useMyPosts';

/** The member's own stories with their state of moderation. */
export function MyPostsScreen() {
  const t = useT();
  const posts = useMyPosts();
  useSecureScreen(true);

  const askToDelete = (postId: string) =>
    showSecureAlert(t('myPosts.delete_story'), t('myPosts.this_removes_your_story_it'), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete', style: 'destructive', onPress: () => void posts.remove(postId) },
    ]);

  return (
    <OveloPage tab="OveloMyPosts" title={t('oveloNav.my_posts')}>
      <PageList
        pages={posts}
        empty={<EmptyState icon="documents-outline" title={t('myPosts.you_have_not_written_any')} />}
        renderItem={(story) => (
          <MyPostCard story={story} onDelete={() => askToDelete(story.id)} onClear={() => posts.clear(story.id)} />
        )}
      />
    </OveloPage>
  );
}

interface CardProps {
  story: OveloPost & { loadedAt: number };
  onDelete(): void;
  onClear(): void;
}

function MyPostCard({ story, onDelete, onClear }: CardProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const badge = badgeOf(story.state);
  const color = theme[badge.color];
  const isDelete = badge.action === 'delete';
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <View style={[styles.badge, { borderColor: color }]}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text style={[styles.state, { color }]}>{badge.text}</Text>
        </View>
        <Text style={styles.age}>{relativeTime(story.created_at, story.loadedAt)}</Text>
        {badge.action && (
          <Pressable
            role="button"
            aria-label={t(isDelete ? 'myPosts.delete_story' : 'myPosts.clear_from_your_list')}
            onPress={isDelete ? onDelete : onClear}
            style={({ pressed }) => [styles.action, pressed && styles.pressed]}
          >
            <Ionicons name={isDelete ? 'trash-outline' : 'close'} size={20} color={theme.textSecondary} />
          </Pressable>
        )}
      </View>
      <Text style={styles.body} numberOfLines={5}>
        {story.body}
      </Text>
      {story.state === 'rejected' && story.reject_reason && (
        <Text style={styles.reason}>{t('myPosts.reason', { reason: story.reject_reason })}</Text>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    marginBottom: 12,
    paddingHorizontal: spacing.md,
    paddingBottom: spacing.md,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  head: { minHeight: 52, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    marginRight: 'auto',
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderWidth: 1,
    borderRadius: radius.pill,
  },
  dot: { width: 7, height: 7, borderRadius: 4 },
  state: { flexShrink: 1, ...typography.small, lineHeight: 19, fontWeight: '600' },
  age: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  action: { width: 48, height: 48, marginRight: -14, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
  body: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  reason: { marginTop: spacing.sm, ...typography.body, lineHeight: 22, fontStyle: 'italic', color: theme.dangerText },
}));
