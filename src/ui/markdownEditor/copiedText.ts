import type { Fragment, Node, Slice } from '@tiptap/pm/model';
import { writePlainly } from './markdownWriter.ts';

/** What stands in the paragraphs of a copy, headings and items included. */
export function linesOf(copy: Slice): Fragment[] {
  const lines: Fragment[] = [];
  copy.content.descendants((node) => {
    if (node.isTextblock && node.content.size > 0) lines.push(node.content);
    return !node.isTextblock;
  });
  return lines;
}

const leafText = ({ type, attrs }: Node): string =>
  type.name === 'hardBreak' ? '\n' : String(attrs.alt ?? '');

/** A copy as it is read where no formatted text can be pasted: some words as they are, and more as Markdown. */
export function copiedText(copy: Slice): string {
  const lines = linesOf(copy);
  return lines.length > 1
    ? writePlainly(copy.content.content)
    : lines.map((line) => line.textBetween(0, line.size, '\n', leafText)).join('');
}
