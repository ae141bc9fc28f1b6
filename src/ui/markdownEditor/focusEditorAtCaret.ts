import type { EditorView } from '@tiptap/pm/view';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { caretPosition } from './caretPosition.ts';
import type { CaretTarget } from './caretTarget.ts';
import { keepLine } from './keepLine.ts';
import { afterComposing, isKeyboardHold, releaseKeyboardHolds } from './keyboardHold.ts';
import { placeCaret } from './placeCaret.ts';
import type { MarkdownEditorHandle } from './useMarkdownEditor.ts';

function positionAtPoint(view: EditorView, x: number, y: number): number | undefined {
  const { left, right, top, bottom } = view.dom.getBoundingClientRect();
  if (x < left || x > right || y < top || y > bottom) return undefined;
  return view.posAtCoords({ left: x, top: y })?.pos;
}

/**
 * Inserts text as if the user typed it now. Each line break is handled like the Enter key, so that the editor can
 * continue a list, for example.
 */
function type(view: EditorView, words: string): void {
  for (const [index, line] of words.split('\n').entries()) {
    const enter = new KeyboardEvent('keydown', { key: 'Enter' });
    if (index > 0) view.someProp('handleKeyDown', (press) => press(view, enter));
    if (line) view.dispatch(view.state.tr.insertText(line));
  }
}

function focusNow({ view, state }: MarkdownEditorHandle, target?: CaretTarget): void {
  const { doc, tr } = state;
  const position =
    target && (caretPosition(doc, target) ?? positionAtPoint(view, target.x, target.y));
  const anchor = position === undefined ? undefined : target?.anchor;
  placeCaret(tr, position);
  view.dispatch(target && !anchor ? tr.scrollIntoView() : tr);
  view.focus();
  // Simulate a touch. Otherwise, the editor library could move the caret back after the user has moved it to the
  // beginning.
  view.dom.dispatchEvent(new Event('touchend'));
  if (anchor) keepLine(view, anchor);
  const beginsLine = target?.beginsLine && view.state.selection.$head.parent.content.size > 0;
  const typed = (beginsLine ? '\n' : '') + releaseKeyboardHolds();
  if (typed) type(view, typed);
}

/**
 * Focuses an editor. The caret goes to the clicked place, or to the end of the text if there was no click. Returns false
 * if the user is already writing in another field, because the code of the editor has loaded late.
 */
export function focusEditorAtCaret(editor: MarkdownEditorHandle, target?: CaretTarget): boolean {
  const focused = document.activeElement;
  const isInEditor = focused === editor.view.dom;
  if (isTextInput(focused) && !isInEditor && !isKeyboardHold(focused)) return false;
  afterComposing(() => {
    if (!editor.isDestroyed) focusNow(editor, target);
  });
  return true;
}
