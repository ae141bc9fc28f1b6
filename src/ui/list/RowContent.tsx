import { memo, type ReactNode } from 'react';

interface RowContentProps<Item> {
  item: Item;
  index: number;
  render: (item: Item, index: number) => ReactNode;
}

const Content = <Item,>({ item, index, render }: RowContentProps<Item>) => render(item, index);

/** What stands in a row. It stays as it is until the item is another one, or is drawn by another function. */
export const RowContent = memo(Content) as typeof Content;
