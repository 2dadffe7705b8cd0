import { memo, type ReactElement, type Ref } from 'react';
import { type CellRendererProps, FlatList, type FlatListProps, View } from 'react-native';

interface Props<Item> extends Omit<FlatListProps<Item>, 'data' | 'renderItem' | 'keyExtractor'> {
  items: readonly Item[];
  renderItem(item: Item): ReactElement;
  ref?: Ref<FlatList<Item>>;
}

/** A list that draws only what is near the window, a few rows at a time, so that scrolling never waits for them. */
export const LongList = <Item extends { id: string }>({ items, renderItem, ...rest }: Props<Item>) => (
  <FlatList
    initialNumToRender={6}
    maxToRenderPerBatch={1}
    updateCellsBatchingPeriod={10}
    windowSize={5}
    CellRendererComponent={Cell}
    {...rest}
    data={items as Item[]}
    keyExtractor={({ id }) => id}
    renderItem={({ item }) => <Row item={item} render={renderItem as RowProps['render']} />}
  />
);

interface RowProps {
  item: unknown;
  render(item: unknown): ReactElement;
}

const Row = ({ item, render }: RowProps) => render(item);

const rowOf = ({ children }: CellRendererProps<unknown>) => ([children].flat()[0] as ReactElement<RowProps>).props;

/** The list renders all its cells again whenever it adds one. Cells whose item has not changed skip that. */
const Cell = memo(
  ({ cellKey, index, item, ...view }: CellRendererProps<unknown>) => <View {...view} />,
  (before, after) => before.item === after.item && rowOf(before).render === rowOf(after).render,
);
