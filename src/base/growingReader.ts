/**
 * Reads a list that grows at its end, so that only what is new costs anything. A list that has changed elsewhere is
 * read anew.
 */
export function growingReader<Item, Result>(
  begin: () => Result,
  add: (result: Result, item: Item) => void,
): (items: readonly Item[]) => Result {
  let known: readonly Item[] = [];
  let result = begin();
  return (items) => {
    const hasGrown = known.every((item, index) => item === items[index]);
    if (!hasGrown) result = begin();
    for (let next = hasGrown ? known.length : 0; next < items.length; next += 1)
      add(result, items[next]!);
    known = items;
    return result;
  };
}
