import type { ReactElement } from 'react';
import { ActivityIndicator, FlatList, View } from 'react-native';
import type { usePages } from '#/ui/loading';
import { spacing, themedStyles, useTheme } from '#/ui/theme';
import { PullToRefresh } from './PullToRefresh';
import { RetryBox } from './RetryBox';

interface Props<Item> {
  /** What `usePages` gives. */
  pages: Omit<ReturnType<typeof usePages<Item, unknown>>, 'change' | 'hasMore'>;
  renderItem(item: Item): ReactElement;
  /** In the place of a list that holds nothing. */
  empty: ReactElement;
  canPull?: boolean;
}

/** A long list that grows as it is scrolled. It draws only what is near the window. */
export function PageList<Item extends { id: string }>({ pages, renderItem, empty, canPull = false }: Props<Item>) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { items = [], error, isFirstLoad, isLoading, isLoadingMore, reload, loadMore, tryAgain } = pages;
  const spinner = <ActivityIndicator color={theme.accent} style={styles.spinner} />;
  if (isFirstLoad) return spinner;
  const failure = <RetryBox message={error} onRetry={tryAgain} busy={isLoading} />;
  return (
    <FlatList
      data={items as Item[]}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => renderItem(item)}
      onEndReached={loadMore}
      onEndReachedThreshold={0.4}
      initialNumToRender={6}
      windowSize={7}
      refreshControl={canPull ? <PullToRefresh reload={reload} /> : undefined}
      contentContainerStyle={styles.list}
      ListEmptyComponent={error ? failure : empty}
      // A page that is missing is asked for again here: the list's end is announced once only.
      ListFooterComponent={isLoadingMore ? spinner : <View>{items.length > 0 && failure}</View>}
    />
  );
}

const useStyles = themedStyles(() => ({
  spinner: { marginVertical: spacing.xl },
  list: { flexGrow: 1, padding: spacing.md },
}));
