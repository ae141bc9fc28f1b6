import type { Editor } from '@tiptap/core';
import { TextSelection } from '@tiptap/pm/state';

/**
 * Below a table that ends the text there is nothing to point at, and phones have no arrow keys: an empty line at its end
 * leads out of it, as one does out of a list. Tells whether it was such a line.
 */
export function leaveTable({ state, view }: Editor): boolean {
  const { selection, schema, tr } = state;
  const { $from, empty } = selection;
  // The text, the table, a row, a cell and a line in it.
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
