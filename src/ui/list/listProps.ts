import type { Key, ReactNode, Ref } from 'react';

export interface ListHandle {
  element(): HTMLElement | null;
  /** Brings a row into the middle of the view. */
  scrollToIndex(index: number): void;
}

export interface ListProps<Item> {
  items: readonly Item[];
  itemKey: (item: Item, index: number) => Key;
  renderItem: (item: Item, index: number) => ReactNode;
  handleRef?: Ref<ListHandle>;
}
