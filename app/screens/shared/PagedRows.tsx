import { LegendList } from '@legendapp/list/react-native';
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';

import { errorText } from '@/lib/errorText';
import { listPersistTaps } from '@/ui/listPersistTaps';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { RefreshControl } from '@/ui/RefreshControl';
import { RowBoundary } from '@/ui/RowBoundary';
import { TryAgain } from '@/ui/TryAgain';

import { FirstLoad } from './FirstLoad';
import type { PagesShown } from './usePages';

const TYPICAL_ROW = 80;

type Props<I extends { _id: string }> = {
  pages: Pick<
    PagesShown<I>,
    'items' | 'isLoading' | 'isComplete' | 'isReloading' | 'error' | 'loadMore' | 'reload'
  >;
  /** Those of the items that are shown; all by default. */
  items?: I[];
  renderItem: (item: I) => ReactElement;
  /** Without one, each row is as high as it needs to be. */
  rowHeight?: number;
  /** Lets the user pull the list down to load it anew. */
  canRefresh?: boolean;
  /** Stands in the place of the rows when the server has none. */
  empty: ReactElement;
};

/** Rows that come from the server as the user scrolls. */
export function PagedRows<I extends { _id: string }>({
  pages,
  items = pages.items,
  renderItem,
  rowHeight,
  canRefresh,
  empty,
}: Props<I>) {
  const { isLoading, isComplete, isReloading, error, loadMore, reload } = pages;
  if (items.length === 0) {
    if (isComplete && !isLoading) return empty;
    return <FirstLoad failure={error ? errorText(error) : undefined} onRetry={loadMore} />;
  }
  return (
    <LegendList
      data={items}
      renderItem={({ item }) => <RowBoundary>{renderItem(item)}</RowBoundary>}
      extraData={renderItem}
      keyExtractor={({ _id }) => _id}
      getFixedItemSize={rowHeight ? () => rowHeight : undefined}
      estimatedItemSize={rowHeight ?? TYPICAL_ROW}
      recycleItems={false}
      onEndReached={loadMore}
      onEndReachedThreshold={0.5}
      refreshControl={canRefresh ? <RefreshControl refreshing={isReloading} onRefresh={reload} /> : undefined}
      ListFooterComponent={
        isComplete ? null : (
          <View style={styles.footer}>{error ? <TryAgain onPress={loadMore} /> : <LoadingIndicator />}</View>
        )
      }
      style={styles.list}
      {...listPersistTaps}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  footer: { height: 88, justifyContent: 'center' },
});
