/** What fits the visitor's own system leads; the rest keeps its order. */
export const currentFirst = <Item extends { current?: boolean }>(items: Item[]): Item[] => [
  ...items.filter(({ current }) => current),
  ...items.filter(({ current }) => !current),
];
