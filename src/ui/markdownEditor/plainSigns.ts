import type { Nodes } from 'mdast';
import { parseMarkdown } from './markdownTree.ts';

type Range = [start: number, end: number];

const signLengths: Partial<Record<Nodes['type'], number>> = {
  emphasis: 1,
  strong: 2,
  inlineCode: 1,
};

/**
 * Matches asterisks and backticks inside a word or formula, as in "Kolleg*innen". Next to Chinese and Japanese letters,
 * they are formatting and don't match.
 */
const withinWord = /(?<=[\p{Script=Latin}\p{N}])[*`]+(?=[\p{Script=Latin}\p{Script=Greek}\p{N}])/uy;

/**
 * Matches asterisks between digits, as in the phone code "*21*0171". After a letter, an asterisk can end formatted
 * text, as in "**W**ork".
 */
const betweenNumbers = /(?<=\p{N})\*+(?=\p{N})/uy;

function isAt(index: number, signs: RegExp, text: string): boolean {
  signs.lastIndex = index;
  return signs.test(text);
}

/** Matches lines that contain no file path with backslashes. */
const lineWithoutPath = /^(?!.*(?:\\[\p{L}\p{N}]|\b[a-z]:\\)).*$/gimu;

/** Returns how many characters at each end of a node are text, although Markdown reads them as formatting. */
function plainSignsAround(node: Nodes, [start, end]: Range, text: string): number {
  // Keep the "<" and ">" around an email address after a name, as in "Anna <anna@example.com>".
  if (node.type === 'link') return Number(text[start] === '<' && node.url.startsWith('mailto:'));
  const length = signLengths[node.type] ?? 0;
  const isPlain = isAt(start, withinWord, text) || isAt(end - length, betweenNumbers, text);
  return isPlain ? length : 0;
}

/**
 * Finds characters that belong to the text, although Markdown would remove them. `paths` is the same text, but with
 * only those lines that contain a file path.
 */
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

/** Writes a backslash before each character in the ranges. */
function withEscaped(text: string, ranges: Range[]): string {
  let done = 0;
  const pieces = ranges
    .toSorted(([one], [other]) => one - other)
    .map(([start, end]) => {
      const before = text.slice(done, start);
      done = end;
      return before + text.slice(start, end).replaceAll(/./g, '\\$&');
    });
  return pieces.join('') + text.slice(done);
}

/**
 * Converts a pasted text to Markdown. Special characters in file paths, formulas and words are escaped, so that they
 * stay text.
 */
export function withPlainSigns(text: string, isStatement: boolean): string {
  // Return early if there is nothing to escape, because parsing a long text takes a while.
  if (!/\\|[\p{L}\p{N}][*`]|<\S+@/u.test(text)) return text;
  const paths = text.replaceAll(lineWithoutPath, (line) => ' '.repeat(line.length));
  return withEscaped(text, [...signsIn(parseMarkdown(text, isStatement), text, paths)]);
}
