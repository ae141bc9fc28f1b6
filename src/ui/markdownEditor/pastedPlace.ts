import { Fragment, type Node, type ResolvedPos, type Schema, Slice } from '@tiptap/pm/model';
import { type EditorState, Selection } from '@tiptap/pm/state';
import { linesOf } from './copiedText.ts';
import type { InlineMode } from './editorExtensions.ts';

export const isInCell = ({ selection: { $from } }: EditorState): boolean =>
  $from.depth > 2 && $from.node(-1).type.spec.tableRole !== undefined;

export const isBesideWords = ({ selection: { $from, $to } }: EditorState): boolean =>
  $from.parentOffset > 0 || $to.parentOffset < $to.parent.content.size;

/** Splits the content of a paragraph into lines. Text nodes can contain line breaks, too. */
function splitAtBreaks(line: Fragment): Node[][] {
  const lines: Node[][] = [[]];
  for (const node of line.content)
    for (const [index, words] of (node.text ?? ' ').split('\n').entries()) {
      if (index > 0) lines.push([]);
      if (words) lines.at(-1)!.push(node.isText ? node.type.schema.text(words, node.marks) : node);
    }
  return lines;
}

/** Returns the lines of a block. If a numbered list has several items, each begins with its number as text. */
function numberedLines(node: Node): Fragment[] {
  if (node.isTextblock) return node.content.size > 0 ? [node.content] : [];
  const isNumbered = node.type.name === 'orderedList' && node.childCount > 1;
  return node.children.flatMap((child, index) => {
    const [first, ...others] = numberedLines(child);
    if (!first) return [];
    const number = isNumbered ? [node.type.schema.text(`${node.attrs.start + index}. `)] : [];
    return [Fragment.from(number).append(first), ...others];
  });
}

/**
 * Converts content that is pasted into a table cell to plain lines, because other blocks would split the table. A
 * pasted table stays a table, and fills the cells from the caret on.
 */
export function inCell(pasted: Slice, state: EditorState): Slice {
  const { paragraph, table } = state.schema.nodes;
  const isTable = pasted.content.childCount === 1 && pasted.content.firstChild!.type === table;
  if (!isInCell(state) || isTable) return pasted;
  const lines = pasted.content.content.flatMap(numberedLines).flatMap(splitAtBreaks);
  if (lines.length === 0) return pasted;
  return Slice.maxOpen(Fragment.from(lines.map((line) => paragraph!.create(null, line))), false);
}

const isList = (node?: Node | null) => Boolean(node?.type.spec.group?.includes('list'));
export const isSeveralItems = (node?: Node | null) => isList(node) && node!.childCount > 1;

/**
 * Prepares a list for pasting after the text of an existing item. The empty items at its ends are joined with the text
 * before and after the caret.
 */
function behindItem({ content, openEnd }: Slice, { parent, parentOffset }: ResolvedPos): Slice {
  const list = content.firstChild!;
  const empty = Fragment.from(list.firstChild!.type.createAndFill());
  const isLast = parentOffset === parent.content.size;
  const items = empty.append(list.content).append(isLast ? Fragment.empty : empty);
  // The number 3 stands for the list, the item and the paragraph: the slice begins inside all of them.
  return new Slice(Fragment.from(list.copy(items)), 3, isLast ? openEnd : 3);
}

/**
 * Keeps a list whole when it is pasted next to other text. By default, its first or last item would be joined with that
 * text.
 */
export function besideWords(pasted: Slice, state: EditorState): Slice {
  const { content, openStart, openEnd } = pasted;
  const { $from, $to } = state.selection;
  if (!isBesideWords(state)) return pasted;
  const [first, last] = [content.firstChild, content.lastChild].map(isSeveralItems);
  if (first && content.childCount === 1 && isList($from.node(-2))) {
    if ($from.parentOffset > 0) return behindItem(pasted, $to);
    const list = content.firstChild!;
    // The editor joins the first pasted item with the item at the caret, so both must have the same type and state.
    if ($from.index(-1) === 0 && list.firstChild!.sameMarkup($from.node(-1)))
      return new Slice(list.content, 2, 0);
  }
  return new Slice(content, first ? 0 : openStart, last ? 0 : openEnd);
}

/**
 * Adds an empty line to a table that is pasted at the end of the text. Otherwise, the caret would stay in the last cell,
 * and the user could hardly write below the table.
 */
export function aboveEmptyLine(pasted: Slice, state: EditorState): Slice {
  const { paragraph, table } = state.schema.nodes;
  const { content, openStart } = pasted;
  const isAtEnd = state.selection.to === Selection.atEnd(state.doc).to;
  if (content.lastChild?.type !== table || !isAtEnd || isInCell(state)) return pasted;
  return new Slice(content.addToEnd(paragraph!.create()), openStart, 1);
}

/**
 * Converts pasted content for an editor with a single paragraph. Each pasted paragraph becomes a line, or in a heading
 * a part of the line.
 */
export function inOneParagraph(pasted: Slice, schema: Schema, inline: InlineMode): Slice {
  const lines = linesOf(pasted);
  if (lines.length < 2) return pasted;
  const between = Fragment.from(
    inline === 'heading' ? schema.text(' ') : schema.nodes.hardBreak!.create(),
  );
  const all = lines.reduce((before, line) => before.append(between).append(line));
  return Slice.maxOpen(Fragment.from(schema.nodes.paragraph!.create(null, all)), false);
}
