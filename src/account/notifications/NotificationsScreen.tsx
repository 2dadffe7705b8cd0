/*
 * Lists the user's notifications, split into today and earlier, with links to clear them and to
 * open their settings. One feed store lives as long as the screen and is reloaded on focus, on
 * pull and on retry. A successful load also marks the feed as read in the background. Rows that
 * are dismissed or cleared leave the store first and are reported to the back end afterwards.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState, useSyncExternalStore } from 'react';
import { SectionList, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import type { FeedItem } from '#/api/notifications';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { useReturnToApp } from '#/ui/loading';
import { EmptyState } from '#/ui/parts/EmptyState';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { RetryBox } from '#/ui/parts/RetryBox';
import { TextLink } from '#/ui/parts/TextLink';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import { FeedRow } from './FeedRow';
import { createFeed } from './feed';
import { OptInCard } from './OptInCard';
import { groupByDay } from './rules';

function useFeed() {
  const { token } = useAuth();
  // The store also remembers which ids were put away, so it has to outlast reloads. A fresh one
  // would let a late answer bring those rows back.
  const [feed] = useState(() => createFeed());
  const { items, error } = useSyncExternalStore(feed.subscribe, feed.get);
  const [isLoading, setLoading] = useState(false);

  // Must keep its identity between renders: it is a dependency of the focus effect and sets state
  // itself, so a new function per render would load again and again.
  const load = useCallback(async () => {
    if (!token) return;
    setLoading(true);
    // `feed.load` catches a failed call and stores its message, so the line below runs after a
    // failure too.
    await feed.load(token);
    setLoading(false);
  }, [feed, token]);
  // `void` drops the promise, since a focus effect may return nothing but a cleanup function.
  useFocusEffect(useCallback(() => void load(), [load]));
  useReturnToApp(load);

  return {
    items,
    error,
    isLoading,
    load,
    // The row goes at once, and a refused call does not put it back.
    dismiss: (id: string) => token && feed.dismiss(token, id),
    clear: () => token && feed.clear(token),
  };
}

/** Everything that the user was told, also what was kept off the phone's own notifications. */
export function NotificationsScreen() {
  const t = useT();
  const styles = useStyles();
  const { navigate } = useStack();
  const { items, error, isLoading, load, dismiss, clear } = useFeed();
  // Before the first load an empty list is grouped, so that the hooks run in the same order on
  // each render.
  const { today, earlier } = groupByDay(items ?? [], useClock(items));
  // Empty groups are dropped because a section without rows still draws its header and would keep
  // `ListEmptyComponent` away. With three rows from today and none earlier, one section remains.
  const sections = [
    { title: t('notifications.today'), data: today },
    { title: t('notifications.earlier'), data: earlier },
  ].filter(({ data }) => data.length > 0);

  // Null items mean that no load has succeeded yet and lead to `NotLoaded`; an empty array leads
  // to the list with its empty state. Once there are items, a load error goes to the `RetryBox`
  // above them.
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.frame}>
      <ScreenHeader
        title={t('notifications.notifications')}
        rightActions={[
          {
            icon: 'settings-outline',
            accessibilityLabel: t('notifications.notification_settings'),
            onPress: () => navigate('NotificationSettings'),
          },
        ]}
      />
      {items ? (
        <SectionList<FeedItem>
          sections={sections}
          keyExtractor={({ id }) => id}
          stickySectionHeadersEnabled={false}
          contentContainerStyle={styles.page}
          refreshControl={<PullToRefresh reload={load} />}
          ListHeaderComponent={
            <View style={[styles.head, sections.length === 0 && styles.withoutLink]}>
              {sections.length > 0 && (
                <TextLink label={t('notifications.clear_all')} align="flex-start" onPress={clear} />
              )}
              <OptInCard />
              <RetryBox message={error} busy={isLoading} onRetry={load} />
            </View>
          }
          ListEmptyComponent={
            <EmptyState icon="notifications-outline" title={t('notifications.nothing_yet_when_something_needs')} />
          }
          renderSectionHeader={({ section }) => (
            <Text role="heading" aria-level={2} style={styles.section}>
              {section.title}
            </Text>
          )}
          renderItem={({ item }) => <FeedRow item={item} onDismiss={() => dismiss(item.id)} />}
        />
      ) : (
        <NotLoaded error={error} busy={isLoading} onRetry={load} />
      )}
    </ScreenContainer>
  );
}

/**
 * Side padding moves from the frame into the scrolled content. `flexGrow` lets short content fill
 * the height of the list.
 */
const useStyles = themedStyles((theme) => ({
  frame: { paddingHorizontal: 0 },
  page: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingBottom: FOOTER_GAP },
  head: { gap: 12 },
  withoutLink: { paddingTop: spacing.md },
  section: {
    marginTop: 16,
    marginBottom: 8,
    ...typography.caption,
    fontWeight: '600',
    letterSpacing: 1,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
}));
