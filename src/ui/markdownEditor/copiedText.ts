import { type Fragment, type Node, Slice } from '@tiptap/pm/model';
import type { EditorState } from '@tiptap/pm/state';
import { writePlainly } from './markdownWriter.ts';

/** Keeps the numbers of copied list items, even if the items before them weren't copied. */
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

/** Returns the content of each paragraph, heading and code block in copied content. Empty ones are left out. */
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

/**
 * Returns copied content as text, for programs that can't paste formatted text. A single line is copied as plain text,
 * several lines are copied as Markdown.
 */
export function copiedText(copy: Slice): string {
  const lines = linesOf(copy);
  return lines.length > 1
    ? writePlainly(copy.content.content)
    : lines.map((line) => line.textBetween(0, line.size, '\n', leafText)).join('');
}
