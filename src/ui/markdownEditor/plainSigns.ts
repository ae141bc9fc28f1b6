import type { Nodes } from 'mdast';
import { parseMarkdown } from './markdownTree.ts';

type Range = [start: number, end: number];

/** Matches lines that contain no file path with backslashes. */
const lineWithoutPath = /^(?!.*(?:\\[\p{L}\p{N}]|\b[a-z]:\\)).*$/gimu;

/**
 * Finds characters that belong to the text, although Markdown would remove them. `paths` is the same text, but with
 * only those lines that contain a file path.
 */
function* signsIn(node: Nodes, text: string, paths: string): Generator<Range> {
  if ('children' in node) for (const child of node.children) yield* signsIn(child, text, paths);
  if (!node.position) return;
  const [start, end] = [node.position.start.offset!, node.position.end.offset!];
  // Keep the "<" and ">" around an email address after a name, as in "Anna <anna@example.com>".
  if (node.type === 'link' && text[start] === '<' && node.url.startsWith('mailto:')) {
    yield [start, start + 1];
    yield [end - 1, end];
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

/** Converts a pasted text to Markdown. Backslashes in file paths and brackets around email addresses stay text. */
export function withPlainSigns(text: string, isStatement: boolean): string {
  // Return early if there is nothing to escape, because parsing a long text takes a while.
  if (!/\\|<\S+@/.test(text)) return text;
  const paths = text.replaceAll(lineWithoutPath, (line) => ' '.repeat(line.length));
  return withEscaped(text, [...signsIn(parseMarkdown(text, isStatement), text, paths)]);
}
