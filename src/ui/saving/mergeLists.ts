import { commonLines } from '#base/commonLines.ts';
import { countOn } from './countedLines.ts';

/** Lines of a text, or items of a list, with what has come in their place. */
interface Change {
  start: number;
  end: number;
  items: string[];
}

function changesOf(before: string[], after: string[]): Change[] {
  const changes: Change[] = [];
  const kept = [...commonLines(before, after), [before.length, after.length] as const];
  let [start, first] = [0, 0];
  for (const [end, last] of kept) {
    const items = after.slice(first, last);
    // As many in the place of as many are changed one by one.
    if (items.length === end - start)
      items.forEach((item, index) => {
        changes.push({ start: start + index, end: start + index + 1, items: [item] });
      });
    else changes.push({ start, end, items });
    [start, first] = [end + 1, last + 1];
  }
  return changes;
}

const isSameChange = (one: Change, other: Change) => JSON.stringify(one) === JSON.stringify(other);

/** What two people have made of the same list; nothing where both have changed the same place. */
export function mergeLists(
  opened: string[],
  mine: string[],
  others: string[],
): string[] | undefined {
  const changes = [...changesOf(opened, mine), ...changesOf(opened, others)].toSorted(
    (one, other) => one.start - other.start || one.end - other.end,
  );
  const merged: Change[] = [];
  for (const change of changes) {
    const before = merged.at(-1);
    if (before && isSameChange(before, change)) continue;
    if (before && before.end > change.start) return undefined;
    merged.push(change);
  }
  return merged.reduceRight(
    (list, { start, end, items }) => list.toSpliced(start, end - start, ...items),
    opened,
  );
}

export type MergeTexts = (opened: string, mine: string, others: string) => string | undefined;

/** What ends a line: spaces that nobody sees, or that break it, and the empty lines below it. */
const lineEnd = /([^\S\n]*\n(?:[^\S\n]*\n)*)/;

/** The same for texts, line by line. What others have added in the same place comes first: it is saved already. */
export const mergeLines: MergeTexts = (...versions) => {
  const texts = versions.map((text) => text.split(lineEnd));
  const [opened, mine, others] = texts.map((parts) => parts.filter((_, place) => place % 2 === 0));
  const merged = mergeLists(opened!, others!, mine!);
  if (!merged) return undefined;
  const places = [opened, mine, others].map((lines) => new Map(commonLines(merged, lines!)));
  /** What stands before or behind a line, in each version that has it. */
  const gapsAt = (place: number, side: -1 | 1) =>
    places.map((each, version) => texts[version]![each.get(place)! * 2 + side]);
  return countOn(merged, [opened!, mine!, others!]).reduce((text, line, place) => {
    if (place === 0) return line;
    const [was, ours, theirs] = gapsAt(place, -1);
    const above = (ours === was ? theirs : ours) ?? ours ?? theirs;
    // A new first line may have come to stand below another one.
    const gap = above ?? gapsAt(place, 1).find(Boolean) ?? '\n\n';
    return text + gap + line;
  }, '');
};

/** Somebody or something on a list, with everything that it says of them. */
export interface Listed {
  name: string;
  text: string;
}

/** Two of the same name are told apart by their order. */
function byName(list: Listed[]): Map<string, string> {
  const texts = new Map<string, string>();
  for (const { name, text } of list) {
    let key = name;
    while (texts.has(key)) key += '\n';
    texts.set(key, text);
  }
  return texts;
}

/** The same where each has a name: who is on the list, in which order, and what is said of each of them. */
export function mergeListed(
  opened: Listed[],
  mine: Listed[],
  others: Listed[],
  mergeText: MergeTexts,
): string[] | undefined {
  const versions = [opened, mine, others].map(byName);
  const [before, ...after] = versions as [Map<string, string>, Map<string, string>];
  const [known, own, theirs] = versions.map((texts) => [...texts.keys()]);
  const names = mergeLists(known!, own!, theirs!);
  if (!names || new Set(names).size < names.length) return undefined;
  // One has taken out whom the other describes.
  const isMissed = [...before].some(
    ([name, text]) =>
      !names.includes(name) && after.some((texts) => (texts.get(name) ?? text) !== text),
  );
  if (isMissed) return undefined;
  const merged = names.map((name) => {
    const [was = '', here, there] = versions.map((texts) => texts.get(name));
    if (here === undefined || there === undefined || here === there) return here ?? there;
    return mergeText(was, here, there);
  });
  return merged.every((text) => text !== undefined) ? merged : undefined;
}
