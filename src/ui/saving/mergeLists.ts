import { commonLines } from '#base/commonLines.ts';
import { isSameJson } from '#base/isSameJson.ts';
import { countOn } from './countedLines.ts';

/** A range of list items, or of lines in a text, and the items that replace this range. */
interface Change<Item> {
  start: number;
  end: number;
  items: Item[];
}

function changesOf<Item>(before: Item[], after: Item[]): Change<Item>[] {
  const changes: Change<Item>[] = [];
  const [old, now] = [before, after].map((list) => list.map((item) => JSON.stringify(item)));
  const kept = [...commonLines(old!, now!), [before.length, after.length] as const];
  let [start, first] = [0, 0];
  for (const [end, last] of kept) {
    const items = after.slice(first, last);
    // If the number of items stays the same, each item is a change of its own.
    if (items.length === end - start)
      items.forEach((item, index) => {
        changes.push({ start: start + index, end: start + index + 1, items: [item] });
      });
    else changes.push({ start, end, items });
    [start, first] = [end + 1, last + 1];
  }
  return changes;
}

/** Merges two changed versions of the same list. Returns undefined if both versions have changed the same place. */
export function mergeLists<Item>(opened: Item[], mine: Item[], others: Item[]): Item[] | undefined {
  const changes = [...changesOf(opened, mine), ...changesOf(opened, others)].toSorted(
    (one, other) => one.start - other.start || one.end - other.end,
  );
  const merged: Change<Item>[] = [];
  for (const change of changes) {
    const before = merged.at(-1);
    if (before && isSameJson(before, change)) continue;
    if (before && before.end > change.start) return undefined;
    merged.push(change);
  }
  return merged.reduceRight(
    (list, { start, end, items }) => list.toSpliced(start, end - start, ...items),
    opened,
  );
}

export type Merge<Value> = (opened: Value, mine: Value, others: Value) => Value | undefined;

/** Matches the end of a line, including spaces before it and empty lines below it. */
const lineEnd = /([^\S\n]*\n(?:[^\S\n]*\n)*)/;

/**
 * Merges two changed versions of the same text, line by line. If both have added lines in the same place, those of
 * `others` come first, because they are already saved.
 */
export const mergeLines: Merge<string> = (...versions) => {
  const texts = versions.map((text) => text.split(lineEnd));
  const [opened, mine, others] = texts.map((parts) => parts.filter((_, index) => index % 2 === 0));
  const merged = mergeLists(opened!, others!, mine!);
  if (!merged) return undefined;
  const matchedLines = [opened, mine, others].map((lines) => new Map(commonLines(merged, lines!)));
  /**
   * Returns the line ends before (-1) or after (1) a line, one for each version. Undefined if a version doesn't contain
   * the line.
   */
  const gapsAt = (mergedIndex: number, side: -1 | 1) =>
    matchedLines.map((each, version) => texts[version]![each.get(mergedIndex)! * 2 + side]);
  return countOn(merged, [opened!, mine!, others!]).reduce((text, line, mergedIndex) => {
    if (mergedIndex === 0) return line;
    const [was, ours, theirs] = gapsAt(mergedIndex, -1);
    const above = (ours === was ? theirs : ours) ?? ours ?? theirs;
    // A line that was the first in its version has no line end above it, so use the line end below it.
    const gap = above ?? gapsAt(mergedIndex, 1).find(Boolean) ?? '\n\n';
    return text + gap + line;
  }, '');
};

/** Maps names to items. If a name occurs several times, a line break is added to its key. */
function byName<Item>(list: Item[], nameOf: (item: Item) => string): Map<string, Item> {
  const items = new Map<string, Item>();
  for (const item of list) {
    let key = nameOf(item);
    while (items.has(key)) key += '\n';
    items.set(key, item);
  }
  return items;
}

interface NamedItems<Item> {
  nameOf: (item: Item) => string;
  /** Merges two versions of an item. Returns undefined if they conflict. `opened` is undefined if both are new. */
  mergeItem: (opened: Item | undefined, mine: Item, others: Item) => Item | undefined;
}

/**
 * Merges two changed versions of a list with named items: the items, their order, and the content of each item. Returns
 * undefined if the changes conflict.
 */
export function mergeListed<Item>(
  versions: [opened: Item[], mine: Item[], others: Item[]],
  { nameOf, mergeItem }: NamedItems<Item>,
): Item[] | undefined {
  const [before, mine, others] = versions.map((list) => byName(list, nameOf));
  const [namesBefore, own, theirs] = [before!, mine!, others!].map((items) => [...items.keys()]);
  const names = mergeLists(namesBefore!, own!, theirs!);
  if (!names || new Set(names).size < names.length) return undefined;
  // Whether one user has removed an item that the other user has changed.
  const isMissed = [...before!].some(
    ([name, item]) =>
      !names.includes(name) &&
      [mine!, others!].some((items) => !isSameJson(items.get(name) ?? item, item)),
  );
  if (isMissed) return undefined;
  const merged = names.map((name) => {
    const [here, there] = [mine!.get(name), others!.get(name)];
    if (here === undefined || there === undefined || isSameJson(here, there)) return here ?? there;
    return mergeItem(before!.get(name), here, there);
  });
  return merged.every((item) => item !== undefined) ? merged : undefined;
}
