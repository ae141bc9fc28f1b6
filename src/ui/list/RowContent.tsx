import { memo, type ReactNode } from 'react';

interface RowContentProps<Item> {
  item: Item;
  index: number;
  render: (item: Item, index: number) => ReactNode;
}

const Content = <Item,>({ item, index, render }: RowContentProps<Item>) => render(item, index);

/** The content of a row. Renders again only if the item, its index or the `render` function has changed. */
export const RowContent = memo(Content) as typeof Content;
