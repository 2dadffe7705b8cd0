import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { footerBarTop, ScreenContainer, ScreenHeader, useCrampedWindow } from '#/ui/frame';
import { useLoaded, useReturnToApp } from '#/ui/loading';
import { Chip } from '#/ui/parts/Chip';
import { EmptyState } from '#/ui/parts/EmptyState';
import { LongList } from '#/ui/parts/LongList';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { RetryBox } from '#/ui/parts/RetryBox';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { getBoard } from './client';
import { FILTERS, type Filter } from './rules';
import { ShoutCard } from './ShoutCard';
import { askToReport, ShoutReportSheet } from './ShoutReportSheet';

const loadBoard = async (token: string) => ({ shouts: await getBoard(token), at: Date.now() });

/** The board of short notices. Their answers are private and go through the messenger. */
export function ShoutScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { navigate } = useStack();
  const { token } = useAuth();
  const t = useT();
  const { value: board, error, isLoading, reload } = useLoaded(loadBoard);
  const [filter, setFilter] = useState<Filter>('all');
  const [reported, setReported] = useState<string | null>(null);
  /** Times of the member's reports by shout id. A reported shout is hidden until the board is loaded again. */
  const [reportedAt, setReportedAt] = useState<ReadonlyMap<string, number>>(new Map());
  // In a low window the words above the board would leave it no room: they scroll with it.
  const isCramped = useCrampedWindow();
  useSecureScreen(true);
  // Over night shouts come down, and others have less time left.
  useReturnToApp(reload);

  const listed = board?.shouts.filter(({ id }) => (reportedAt.get(id) ?? 0) <= board.at) ?? [];
  const shown = filter === 'all' ? listed : listed.filter(({ type }) => type === filter);
  const failure = error && t('shout.could_not_load_the_board');
  const promise = (
    <View style={[styles.strip, isCramped && styles.scrolled]}>
      <Ionicons name="shield-checkmark" size={18} color={theme.success} />
      <Text style={styles.promise}>{t('shout.a_person_reads_every_shout')}</Text>
    </View>
  );
  return (
    <ScreenContainer edges={['top']} homeBar style={{ paddingHorizontal: 0 }}>
      <ScreenHeader
        title={t('shout.shout')}
        rightActions={[
          { icon: 'reader-outline', accessibilityLabel: t('shout.your_shouts'), onPress: () => navigate('ShoutMine') },
        ]}
      />
      {/* Their room is kept until there is a board, so that nothing moves when it comes, or when it does not. */}
      {(listed.length > 0 || !board) && (
        <View style={styles.filters}>
          {listed.length > 0 && (
            <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.chips}>
              {FILTERS.map((key) => (
                <Chip
                  key={key}
                  role="radio"
                  label={t(`shoutFilter.${key}`)}
                  isChosen={key === filter}
                  onPress={() => setFilter(key)}
                />
              ))}
            </ScrollView>
          )}
        </View>
      )}
      {!isCramped && promise}
      <View style={styles.board}>
        <LongList
          items={shown}
          renderItem={(item) => (
            <ShoutCard
              post={item}
              now={board?.at ?? 0}
              onPress={() => navigate('ShoutPost', { postId: item.id })}
              onMore={
                token && !item.isOwn ? () => askToReport(item.headline, t, () => setReported(item.id)) : undefined
              }
            />
          )}
          refreshControl={<PullToRefresh reload={reload} />}
          contentContainerStyle={styles.list}
          ListHeaderComponent={
            <>
              {isCramped && promise}
              {shown.length > 0 && failure && (
                <View style={styles.failure}>
                  <RetryBox message={failure} onRetry={reload} busy={isLoading} />
                </View>
              )}
            </>
          }
          ListEmptyComponent={
            board && !failure ? (
              <EmptyState
                icon="megaphone-outline"
                title={t(filter === 'all' ? 'shout.nothing_on_the_board_yet' : 'shout.nothing_of_that_kind_right')}
                text={t('shout.be_the_first_to_put')}
              />
            ) : (
              // Its words say how to try again.
              <NotLoaded error={failure} />
            )
          }
        />
        <Pressable
          role="button"
          aria-label={t('shout.put_up_a_shout')}
          onPress={() => navigate('ShoutCompose')}
          style={({ pressed }) => [styles.compose, pressed && styles.pressed]}
        >
          <Ionicons name="add" size={22} color={theme.accentInk} />
          <Text style={styles.composeLabel}>{t('shout.put_up_a_shout_2')}</Text>
        </Pressable>
      </View>
      {reported && token && (
        <ShoutReportSheet
          key={reported}
          postId={reported}
          bottomInset={footerBarTop(bottom)}
          onSent={() => {
            setReportedAt((current) => new Map(current).set(reported, Date.now()));
            showToast(t('oveloReport.sent'));
          }}
          onClose={() => setReported(null)}
        />
      )}
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  filters: { minHeight: 48, marginTop: spacing.md, marginBottom: -4 },
  chips: { gap: spacing.sm, paddingHorizontal: spacing.lg },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
  },
  scrolled: { paddingHorizontal: 0 },
  promise: { flex: 1, ...typography.small, lineHeight: 19, color: theme.textSecondary },
  /** Room to scroll the last card clear of the floating button. */
  list: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingBottom: 84 },
  failure: { marginBottom: 12 },
  /** Ends above the tab bar, and above a banner that may float there. */
  board: { flex: 1 },
  compose: {
    position: 'absolute',
    right: spacing.lg,
    bottom: 12,
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: spacing.md,
    paddingRight: 20,
    borderRadius: radius.pill,
    backgroundColor: theme.accent,
    boxShadow: '0 6px 18px rgba(0,0,0,0.35)',
  },
  pressed: { opacity: 0.8 },
  composeLabel: { ...typography.button, color: theme.accentInk },
}));
