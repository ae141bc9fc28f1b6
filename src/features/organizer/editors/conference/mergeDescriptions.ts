import { isNode, isSeq } from 'yaml';
import {
  type ConferenceFrontMatter,
  parseConferenceFrontMatter,
} from '#features/conference/guests/frontMatter.ts';
import { type Merge, mergeListed, mergeLines } from '#ui/saving/mergeLists.ts';

interface Person {
  name: string;
  /** The lines about this person. */
  text: string;
}

/** Splits the front matter of a description into the guests, the text above them and the text below them. */
function piecesOf({ prefix, document, guests }: ConferenceFrontMatter) {
  const list = document?.getIn(['vorlane', 'participants'], true);
  if (!isSeq(list) || list.flow || list.items.length === 0)
    return { above: prefix, people: [], below: '' };
  const yamlStart = prefix.indexOf('\n') + 1;
  const end = yamlStart + list.range![1];
  const starts = list.items
    .filter(isNode)
    .map(({ range }) => prefix.lastIndexOf('\n', yamlStart + range![0] - 1) + 1);
  return {
    above: prefix.slice(0, starts[0]),
    people: starts.map((start, index): Person => ({
      name: guests[index]!.name,
      text: prefix.slice(start, starts[index + 1] ?? end),
    })),
    below: prefix.slice(end),
  };
}

function mergePerson(opened: Person | undefined, mine: Person, others: Person) {
  const text = mergeLines(opened?.text ?? '', mine.text, others.text);
  return text === undefined ? undefined : { ...mine, text };
}

/** Merges two versions of the text below the guests. If the text was empty before, both versions are kept. */
const mergeBody: Merge<string> = (opened, mine, others) => {
  if (opened.trim()) return mergeLines(opened, mine, others);
  if (mine.startsWith(others.trimEnd())) return mine;
  if (others.startsWith(mine.trimEnd())) return others;
  return `${mine.trimEnd()}\n\n${others.trimStart()}`;
};

/** The front matter that is added together with the first guest. */
const firstBlock = { above: '---\nvorlane:\n  version: 1\n  participants:\n', below: '---\n' };

/** Merges the changes of two people to a description. Returns undefined if their changes conflict. */
export const mergeDescriptions: Merge<string> = (...versions) => {
  const [opened, mine, others] = versions.map((description) => {
    const read = parseConferenceFrontMatter(description);
    return { ...piecesOf(read), body: read.body };
  });
  const isFirstBlock = !opened!.above && mine!.people.length > 0 && others!.people.length > 0;
  const before = isFirstBlock ? { ...opened!, ...firstBlock } : opened!;
  const people = mergeListed([before.people, mine!.people, others!.people], {
    nameOf: ({ name }) => name,
    mergeItem: mergePerson,
  });
  const block = [
    mergeLines(before.above, mine!.above, others!.above),
    ...(people?.map(({ text }) => text) ?? [undefined]),
    mergeLines(before.below, mine!.below, others!.below),
  ];
  const body = mergeBody(before.body, mine!.body, others!.body);
  if (body === undefined || block.includes(undefined)) return undefined;
  const prefix = block.join('');
  const merged = prefix + body;
  return parseConferenceFrontMatter(merged).prefix === prefix ? merged : undefined;
};
