import { isNode, isSeq } from 'yaml';
import { parseConferenceFrontMatter } from '#features/conference/guests/frontMatter.ts';
import { type Merge, mergeListed, mergeLines } from '#ui/saving/mergeLists.ts';

interface GuestSource {
  name: string;
  /** The lines about this guest in the front matter. */
  lines: string;
}

/** The source of a description. Together, the front matter and `body` are the whole text. */
interface SplitDescription {
  /** The front matter above the guests, or all of it if there are none. */
  above: string;
  guests: GuestSource[];
  /** The front matter below the guests. */
  below: string;
  body: string;
}

function splitDescription(description: string): SplitDescription {
  const { prefix, document, guests, body } = parseConferenceFrontMatter(description);
  const list = document?.getIn(['vorlane', 'participants'], true);
  if (!isSeq(list) || list.flow || list.items.length === 0)
    return { above: prefix, guests: [], below: '', body };
  // The YAML begins below the first line of hyphens, and the positions of its nodes are counted from there.
  const yamlStart = prefix.indexOf('\n') + 1;
  const end = yamlStart + list.range![1];
  const starts = list.items
    .filter(isNode)
    .map(({ range }) => prefix.lastIndexOf('\n', yamlStart + range![0] - 1) + 1);
  return {
    above: prefix.slice(0, starts[0]),
    guests: starts.map((start, index) => ({
      name: guests[index]!.name,
      lines: prefix.slice(start, starts[index + 1] ?? end),
    })),
    below: prefix.slice(end),
    body,
  };
}

function mergeGuest(opened: GuestSource | undefined, mine: GuestSource, others: GuestSource) {
  const lines = mergeLines(opened?.lines ?? '', mine.lines, others.lines);
  return lines === undefined ? undefined : { ...mine, lines };
}

/** Merges two versions of the text below the front matter. If the text was empty before, both versions are kept. */
const mergeBody: Merge<string> = (opened, mine, others) => {
  if (opened.trim()) return mergeLines(opened, mine, others);
  if (mine.startsWith(others.trimEnd())) return mine;
  if (others.startsWith(mine.trimEnd())) return others;
  return `${mine.trimEnd()}\n\n${others.trimStart()}`;
};

/** The front matter that is added together with the first guest. */
const firstFrontMatter = {
  above: '---\nvorlane:\n  version: 1\n  participants:\n',
  below: '---\n',
};

/** Merges the changes of two people to a description. Returns undefined if their changes conflict. */
export const mergeDescriptions: Merge<string> = (...versions) => {
  const [opened, mine, others] = versions.map(splitDescription) as [
    SplitDescription,
    SplitDescription,
    SplitDescription,
  ];
  // If both have added the first guest, both have also added the same front matter.
  const isFirstList = !opened.above && mine.guests.length > 0 && others.guests.length > 0;
  const before = isFirstList ? { ...opened, ...firstFrontMatter } : opened;

  const above = mergeLines(before.above, mine.above, others.above);
  const guests = mergeListed([before.guests, mine.guests, others.guests], {
    nameOf: ({ name }) => name,
    mergeItem: mergeGuest,
  });
  const below = mergeLines(before.below, mine.below, others.below);
  const body = mergeBody(before.body, mine.body, others.body);
  if (above === undefined || !guests || below === undefined || body === undefined) return undefined;

  const frontMatter = [above, ...guests.map(({ lines }) => lines), below].join('');
  const merged = frontMatter + body;
  // Two valid changes may be invalid YAML together.
  return parseConferenceFrontMatter(merged).prefix === frontMatter ? merged : undefined;
};
