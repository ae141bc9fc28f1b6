import { Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { clamp } from '#base/clamp.ts';

/**
 * Puts the caret near a position, or at the end of the document. If there is no text nearby, for example after a
 * horizontal rule, a paragraph is added.
 */
export function placeCaret(tr: Transaction, position?: number): Transaction {
  const { doc } = tr;
  const nearest =
    position === undefined
      ? Selection.atEnd(doc)
      : Selection.near(doc.resolve(clamp(position, 0, doc.content.size)));
  if (nearest instanceof TextSelection) return tr.setSelection(nearest);
  const { to } = nearest;
  if (!doc.resolve(to).nodeAfter?.isTextblock)
    tr.insert(to, doc.type.schema.nodes.paragraph!.create());
  return tr.setSelection(TextSelection.create(tr.doc, to + 1));
}
