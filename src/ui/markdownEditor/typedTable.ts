import { type Editor, Extension } from '@tiptap/core';
import { Fragment, type Node, type NodeType, type Schema } from '@tiptap/pm/model';
import { TextSelection } from '@tiptap/pm/state';
import { leaveTable } from './leaveTable.ts';

/** Matches the line below the header of a Markdown table, such as "| --- | --- |". */
const delimiterRow = /^\|?\s*:?-+:?\s*(\|\s*:?-+:?\s*)*\|?$/;

/** Returns where the text of each cell begins and ends in a typed row. */
function cellsOf(row: string): [start: number, end: number][] {
  const parts = row.split('|');
  let next = 0;
  const cells = parts.map((part): [number, number] => {
    const start = next;
    next += part.length + 1;
    const words = part.trim();
    const first = start + (words ? part.indexOf(words) : 0);
    return [first, first + words.length];
  });
  // A row may also begin and end with a "|".
  const isOutside = ([start, end]: [number, number], cellIndex: number) =>
    start === end && (cellIndex === 0 || cellIndex === parts.length - 1);
  return cells.filter((cell, index) => !isOutside(cell, index));
}

function alignOf(cell: string): string | null {
  const [isLeft, isRight] = [cell.startsWith(':'), cell.endsWith(':')];
  if (isLeft && isRight) return 'center';
  if (isRight) return 'right';
  return isLeft ? 'left' : null;
}

/** Returns a table with these titles and an empty row. */
function tableOf({ nodes }: Schema, titles: Fragment[], aligns: (string | null)[]): Node {
  const rowOf = (cell: NodeType, contents: Fragment[]) =>
    nodes.tableRow!.create(
      null,
      contents.map((content, column) =>
        cell.create({ align: aligns[column] }, nodes.paragraph!.create(null, content)),
      ),
    );
  return nodes.table!.create(null, [
    rowOf(nodes.tableHeader!, titles),
    rowOf(
      nodes.tableCell!,
      titles.map(() => Fragment.empty),
    ),
  ]);
}

/**
 * Turns a typed header and the line below it into a table, and puts the caret into the first row. Returns whether there
 * was such a header.
 */
function makeTable({ state, view }: Editor): boolean {
  const { selection, schema, tr } = state;
  const { $from, empty } = selection;
  const typedLine = $from.parent.textContent;
  const isAtEnd = empty && $from.parentOffset === $from.parent.content.size;
  if (!isAtEnd || $from.depth === 0 || !typedLine.includes('|') || !delimiterRow.test(typedLine))
    return false;
  const [container, index] = [$from.node(-1), $from.index(-1)];
  const header = index > 0 ? container.child(index - 1) : undefined;
  // Count a picture as one character, as the document does.
  const titles = cellsOf(header?.textBetween(0, header.content.size, '', '\ufffc') ?? '');
  const aligns = cellsOf(typedLine).map((cell) => alignOf(typedLine.slice(...cell)));
  const isHeader = header?.type.name === 'paragraph' && titles.length === aligns.length;
  if (!isHeader || !container.canReplaceWith(index - 1, index + 1, schema.nodes.table!))
    return false;

  const titleContents = titles.map((title) => header.content.cut(...title));
  const table = tableOf(schema, titleContents, aligns);
  const start = $from.before() - header.nodeSize;
  tr.replaceWith(start, $from.after(), table);
  const firstCell = tr.doc.resolve(start + 1 + table.firstChild!.nodeSize + 2);
  view.dispatch(tr.setSelection(TextSelection.near(firstCell)).scrollIntoView());
  return true;
}

/** Turns a table that the user types in Markdown into a real table, and lets the user leave the table with Enter. */
export const TypedTable = Extension.create({
  name: 'typedTable',
  // Run before the default handler of Enter, which begins a new paragraph.
  priority: 200,
  addKeyboardShortcuts() {
    return { Enter: () => makeTable(this.editor) || leaveTable(this.editor) };
  },
});
