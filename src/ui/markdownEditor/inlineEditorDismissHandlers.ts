import type { FocusEvent, KeyboardEvent } from 'react';
import { isKeyboardHold } from './keyboardHold.ts';

interface EditorActions {
  /** Saves and closes the editor. */
  finish: () => void;
  /** Keeps the editor open. */
  stay: () => void;
}

/**
 * Returns event handlers for the element around an editor. They end the editing when the user clicks elsewhere on the
 * page or presses Escape, unless the user comes back while the text is being saved.
 */
export const inlineEditorDismissHandlers = ({ finish, stay }: EditorActions) => ({
  onFocus: stay,
  onBlur({ currentTarget: root, target, relatedTarget: next }: FocusEvent) {
    if (next && (root.contains(next) || isKeyboardHold(next))) return;
    setTimeout(() => {
      // The browser also fires `blur` when the focused field is removed, but then the user hasn't left the editor.
      if (!root.isConnected || !target.isConnected) return;
      if (document.hasFocus() && !root.contains(document.activeElement)) finish();
    });
  },
  onKeyDownCapture({ currentTarget: root, target, key }: KeyboardEvent) {
    if (key !== 'Escape') return;
    const isInText = (target as Element).closest('.vl-u2-md__doc') !== null;
    if (isInText && !root.querySelector('.vl-u2-md-menu[data-open]')) finish();
  },
});
