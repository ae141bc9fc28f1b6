import type { Key, ReactNode, Ref } from 'react';

export interface ListHandle {
  element(): HTMLElement | null;
  /** Scrolls a row to the middle of the view. */
  scrollToIndex(index: number): void;
}

/** Whether a list has so many rows that only those near the view should be mounted. */
export const isLongList = ({ length }: readonly unknown[]): boolean => length > 200;

export interface ListProps<Item> {
  items: readonly Item[];
  itemKey: (item: Item, index: number) => Key;
  renderItem: (item: Item, index: number) => ReactNode;
  handleRef?: Ref<ListHandle>;
}
