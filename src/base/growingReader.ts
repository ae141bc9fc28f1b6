/**
 * Computes a result from a list that usually only grows, such as a transcript. Only new items are processed. If earlier
 * items have changed, the whole list is processed again.
 */
export function growingReader<Item, Result>(
  begin: () => Result,
  add: (result: Result, item: Item) => void,
): (items: readonly Item[]) => Result {
  let earlier: readonly Item[] = [];
  let result = begin();
  return (items) => {
    const hasGrown = earlier.every((item, index) => item === items[index]);
    if (!hasGrown) result = begin();
    for (let next = hasGrown ? earlier.length : 0; next < items.length; next += 1)
      add(result, items[next]!);
    earlier = items;
    return result;
  };
}
