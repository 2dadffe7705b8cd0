import type { ReactElement } from 'react';
import { ActivityIndicator, View } from 'react-native';
import type { usePages } from '#/ui/loading';
import { spacing, themedStyles, useTheme } from '#/ui/theme';
import { LoadFailure } from './LoadFailure';
import { LongList } from './LongList';
import { PullToRefresh } from './PullToRefresh';
import { RetryBox } from './RetryBox';
import { Waiting } from './Waiting';

interface Props<Item extends { id: string }> {
  /** What `usePages` gives. */
  pages: Omit<ReturnType<typeof usePages<Item, unknown>>, 'change' | 'hasMore'>;
  renderItem(item: Item): ReactElement;
  /** In the place of a list that holds nothing. */
  empty: ReactElement;
  canPull?: boolean;
}

/** A long list that grows as it is scrolled. */
export function PageList<Item extends { id: string }>({ pages, renderItem, empty, canPull = false }: Props<Item>) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { items = [], error, isFirstLoad, isLoading, isLoadingMore, reload, loadMore, tryAgain } = pages;
  if (isFirstLoad) return <Waiting />;
  return (
    <LongList
      items={items}
      renderItem={renderItem}
      onEndReached={loadMore}
      onEndReachedThreshold={0.4}
      refreshControl={canPull ? <PullToRefresh reload={reload} /> : undefined}
      contentContainerStyle={styles.list}
      ListEmptyComponent={error ? <LoadFailure message={error} onRetry={tryAgain} busy={isLoading} /> : empty}
      // `onEndReached` is called only once, so a further page that failed is loaded again from here.
      ListFooterComponent={
        isLoadingMore ? (
          <ActivityIndicator color={theme.accent} style={styles.spinner} />
        ) : (
          <View>{items.length > 0 && <RetryBox message={error} onRetry={tryAgain} busy={isLoading} />}</View>
        )
      }
    />
  );
}

const useStyles = themedStyles(() => ({
  spinner: { marginVertical: spacing.xl },
  list: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingVertical: spacing.md },
}));
