import { type Editor, Extension } from '@tiptap/core';
import { TextSelection } from '@tiptap/pm/state';

/** What stands below the head of a table where somebody writes Markdown by hand. */
const line = /^\|?\s*:?-+:?\s*(\|\s*:?-+:?\s*)*\|?$/;

const cellsOf = (row: string): string[] =>
  row
    .trim()
    .replaceAll(/^\||\|$/g, '')
    .split('|')
    .map((cell) => cell.trim());

function alignOf(cell: string): string | null {
  const [isLeft, isRight] = [cell.startsWith(':'), cell.endsWith(':')];
  if (isLeft && isRight) return 'center';
  if (isRight) return 'right';
  return isLeft ? 'left' : null;
}

/** Makes a table of a head and the line below it, and goes on in its first row. Tells whether there were such. */
function makeTable({ state, view }: Editor): boolean {
  const { selection, schema, tr } = state;
  const { $from, empty } = selection;
  const written = $from.parent.textContent;
  const isAtEnd = empty && $from.parentOffset === $from.parent.content.size;
  if (!isAtEnd || $from.depth === 0 || !written.includes('|') || !line.test(written)) return false;
  const [around, place] = [$from.node(-1), $from.index(-1)];
  const head = place > 0 ? around.child(place - 1) : undefined;
  const [titles, columns] = [cellsOf(head?.textContent ?? ''), cellsOf(written)];
  const isHead = head?.type.name === 'paragraph' && titles.length === columns.length;
  if (!isHead || !around.canReplaceWith(place - 1, place + 1, schema.nodes.table!)) return false;

  const rowOf = (type: string, texts: string[]) => ({
    type: 'tableRow',
    content: texts.map((text, column) => ({
      type,
      attrs: { align: alignOf(columns[column]!) },
      content: [{ type: 'paragraph', content: text ? [{ type: 'text', text }] : [] }],
    })),
  });
  const content = [
    rowOf('tableHeader', titles),
    rowOf(
      'tableCell',
      columns.map(() => ''),
    ),
  ];
  const table = schema.nodeFromJSON({ type: 'table', content });
  const start = $from.before() - head.nodeSize;
  tr.replaceWith(start, $from.after(), table);
  const firstCell = tr.doc.resolve(start + 1 + table.firstChild!.nodeSize + 2);
  view.dispatch(tr.setSelection(TextSelection.near(firstCell)).scrollIntoView());
  return true;
}

/** A table that is typed as Markdown becomes one. */
export const TypedTable = Extension.create({
  name: 'typedTable',
  // Before Enter begins another paragraph.
  priority: 200,
  addKeyboardShortcuts() {
    return { Enter: () => makeTable(this.editor) };
  },
});
