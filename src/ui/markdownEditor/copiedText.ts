import { type Fragment, type Node, Slice } from '@tiptap/pm/model';
import type { EditorState } from '@tiptap/pm/state';
import { writePlainly } from './markdownWriter.ts';

/** Lets the items of a copy keep their numbers where those before them were left out. */
export function withOwnNumbers(copy: Slice, { selection: { $from } }: EditorState): Slice {
  function numbered(nodes: Fragment, depth: number): Fragment {
    const first = nodes.firstChild;
    if (!first || depth > $from.depth || first.type !== $from.node(depth).type) return nodes;
    const attrs = { ...first.attrs };
    if (first.type.name === 'orderedList') attrs.start += $from.index(depth);
    const content = numbered(first.content, depth + 1);
    return nodes.replaceChild(0, first.type.create(attrs, content, first.marks));
  }
  return new Slice(numbered(copy.content, 1), copy.openStart, copy.openEnd);
}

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
