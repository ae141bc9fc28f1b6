import { type Editor, Extension } from '@tiptap/core';
import { TextSelection } from '@tiptap/pm/state';

/**
 * Moves the caret below a table at the end of the text, if the caret is in an additional empty line of the last cell.
 * Phones have no arrow keys with which the user could leave the table.
 */
function leaveTable({ state, view }: Editor): boolean {
  const { selection, schema, tr } = state;
  const { $from, empty } = selection;
  // At depth 4, the caret is in a paragraph of a cell: document, table, row, cell, paragraph.
  if (!empty || $from.depth !== 4 || $from.node(1).type.name !== 'table') return false;
  const isAtEnd = [0, 1, 3].every(
    (depth) => $from.index(depth) === $from.node(depth).childCount - 1,
  );
  if (!isAtEnd || $from.index(3) === 0 || $from.parent.childCount > 0) return false;
  tr.delete($from.before(), $from.after());
  const end = tr.doc.content.size;
  tr.insert(end, schema.nodes.paragraph!.create());
  view.dispatch(tr.setSelection(TextSelection.create(tr.doc, end + 1)).scrollIntoView());
  return true;
}

/** Lets the user leave a table at the end of the text with Enter. */
export const LeaveTable = Extension.create({
  name: 'leaveTable',
  // Run before the default handler of Enter, which begins a new paragraph.
  priority: 200,
  addKeyboardShortcuts() {
    return { Enter: () => leaveTable(this.editor) };
  },
});
