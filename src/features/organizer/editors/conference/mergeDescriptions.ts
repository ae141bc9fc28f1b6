import { isNode, isSeq } from 'yaml';
import {
  type ConferenceFrontMatter,
  parseConferenceFrontMatter,
} from '#features/conference/guests/frontMatter.ts';
import { mergeLists, type MergeTexts, mergeTexts } from '../mergeForms.ts';

/** The block of a description: what stands above its guests, each of them, and what stands below. */
function piecesOf({ prefix, document }: ConferenceFrontMatter) {
  const list = document?.getIn(['vorlane', 'participants'], true);
  if (!isSeq(list) || list.flow || list.items.length === 0)
    return { above: prefix, guests: [], below: '' };
  const yamlStart = prefix.indexOf('\n') + 1;
  const end = yamlStart + list.range![1];
  const starts = list.items
    .filter(isNode)
    .map(({ range }) => prefix.lastIndexOf('\n', yamlStart + range![0] - 1) + 1);
  return {
    above: prefix.slice(0, starts[0]),
    guests: starts.map((start, index) => prefix.slice(start, starts[index + 1] ?? end)),
    below: prefix.slice(end),
  };
}

/** Two people may describe the same guest, but not make somebody else of them. */
const mergeGuest: MergeTexts = (...versions) => {
  const names = new Set(versions.map((guest) => guest.split('\n', 1)[0]));
  return names.size === 1 ? mergeTexts(...versions) : undefined;
};

/** What two people have made of a description: nobody's words end up with another guest. */
export const mergeDescriptions: MergeTexts = (...versions) => {
  const [opened, mine, others] = versions.map((description) => {
    const read = parseConferenceFrontMatter(description);
    return { ...piecesOf(read), body: read.body };
  });
  const mergePiece = (name: 'above' | 'below' | 'body') =>
    mergeTexts(opened![name], mine![name], others![name]);
  const block = [
    mergePiece('above'),
    ...(mergeLists(opened!.guests, mine!.guests, others!.guests, mergeGuest) ?? [undefined]),
    mergePiece('below'),
  ];
  const body = mergePiece('body');
  if (body === undefined || block.includes(undefined)) return undefined;
  const prefix = block.join('');
  const merged = prefix + body;
  return parseConferenceFrontMatter(merged).prefix === prefix ? merged : undefined;
};
