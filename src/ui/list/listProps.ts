import type { Key, ReactNode, Ref } from 'react';

export interface ListHandle {
  element(): HTMLElement | null;
  /** Brings a row into the middle of the view. */
  scrollToIndex(index: number): void;
}

/** Whether a list is usually too long to be drawn whole, and its reader's place is known by a row. */
export const isLongList = ({ length }: readonly unknown[]): boolean => length > 200;

export interface ListProps<Item> {
  items: readonly Item[];
  itemKey: (item: Item, index: number) => Key;
  renderItem: (item: Item, index: number) => ReactNode;
  handleRef?: Ref<ListHandle>;
}
