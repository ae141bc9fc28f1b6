/*
 * Replays a key: the editor's own key handlers come first, and if none takes it, the browser's
 * selection is moved and then copied into the editor state. Backspace and Delete extend that
 * selection and delete what it covers.
 */
import { TextSelection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { caretMoves } from './caretMoves.ts';

/** Does in a focused editor what an earlier key press would have done there. */
export function pressKey(view: EditorView, event: KeyboardEvent): void {
  const move = caretMoves[event.key];
  const selection = document.getSelection();
  const isHandled = view.someProp('handleKeyDown', (handle) => handle(view, event));
  if (isHandled || !move || !selection) return;
  const deletes = event.key === 'Backspace' || event.key === 'Delete';
  selection.modify(deletes || event.shiftKey ? 'extend' : 'move', ...move);
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
  if (!anchorNode || !focusNode) return;
  // `modify` works on the browser's selection, so its ends must be converted to document
  // positions.
  const at = (node: Node, offset: number) => view.state.doc.resolve(view.posAtDOM(node, offset));
  const { tr } = view.state;
  tr.setSelection(TextSelection.between(at(anchorNode, anchorOffset), at(focusNode, focusOffset)));
  view.dispatch(deletes ? tr.deleteSelection() : tr);
}
