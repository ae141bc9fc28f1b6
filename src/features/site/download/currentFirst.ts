/** Moves the items for the visitor's own system to the front. */
export const currentFirst = <Item extends { current?: boolean }>(items: Item[]): Item[] => [
  ...items.filter(({ current }) => current),
  ...items.filter(({ current }) => !current),
];
