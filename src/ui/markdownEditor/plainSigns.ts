import type { Nodes } from 'mdast';
import { parseMarkdown } from './markdownTree.ts';

type Range = [start: number, end: number];

const signLengths: Partial<Record<Nodes['type'], number>> = {
  emphasis: 1,
  strong: 2,
  inlineCode: 1,
};

/** Asterisks and apostrophes in a word or a sum. Beside Chinese and Japanese letters, they mark the words between them. */
const withinWord = /(?<=[\p{Script=Latin}\p{N}])[*`]+(?=[\p{Script=Latin}\p{Script=Greek}\p{N}])/uy;

/** An asterisk in a code for a phone: "*21*0171". Behind letters it ends a mark, as in "**W**ork". */
const betweenNumbers = /(?<=\p{N})\*+(?=\p{N})/uy;

function isAt(place: number, signs: RegExp, text: string): boolean {
  signs.lastIndex = place;
  return signs.test(text);
}

/** A line without a path, which has a backslash behind a drive, or before a letter or a number. */
const lineWithoutPath = /^(?!.*(?:\\[\p{L}\p{N}]|\b[a-z]:\\)).*$/gimu;

/** How many signs at each end of a node mark nothing, though Markdown takes them for marks. */
function plainSignsAround(node: Nodes, [start, end]: Range, text: string): number {
  // Behind a name, as in "Anna <anna@example.com>".
  if (node.type === 'link') return Number(text[start] === '<' && node.url.startsWith('mailto:'));
  const length = signLengths[node.type] ?? 0;
  const isPlain = isAt(start, withinWord, text) || isAt(end - length, betweenNumbers, text);
  return isPlain ? length : 0;
}

/** Finds signs that belong to the text, though Markdown would take them away. `paths` has only the lines with a path. */
function* signsIn(node: Nodes, text: string, paths: string): Generator<Range> {
  if ('children' in node) for (const child of node.children) yield* signsIn(child, text, paths);
  if (!node.position) return;
  const [start, end] = [node.position.start.offset!, node.position.end.offset!];
  const length = plainSignsAround(node, [start, end], text);
  if (length > 0) {
    yield [start, start + length];
    yield [end - length, end];
  }
  if (node.type !== 'text' && node.type !== 'break') return;
  for (const { 0: signs, index } of paths.slice(start, end).matchAll(/\\(?:[!-/:-@[-`{-~]|$)/gm))
    yield [start + index, start + index + signs.length];
}

/** Makes Markdown of a copied text that leaves its paths and sums, and signs within its words, as they are. */
export function withPlainSigns(text: string, isStatement: boolean): string {
  // To read a long text takes a while.
  if (!/\\|[\p{L}\p{N}][*`]|<\S+@/u.test(text)) return text;
  const paths = text.replaceAll(lineWithoutPath, (line) => ' '.repeat(line.length));
  const signs = [...signsIn(parseMarkdown(text, isStatement), text, paths)];
  let done = 0;
  const pieces = signs
    .toSorted(([one], [other]) => one - other)
    .map(([start, end]) => {
      const before = text.slice(done, start);
      done = end;
      return before + text.slice(start, end).replaceAll(/./g, '\\$&');
    });
  return pieces.join('') + text.slice(done);
}
