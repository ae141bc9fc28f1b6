/** Returns items with their total number. If the service sends no total, the list is complete. */
export const toCountedList = <Item>(items: Item[], pageInfo?: { total: number }) => ({
  items,
  total: pageInfo?.total ?? items.length,
});
