/** Items with how many there are in all. A service that does not say has given them all. */
export const toCountedList = <Item>(items: Item[], pageInfo?: { total: number }) => ({
  items,
  total: pageInfo?.total ?? items.length,
});
