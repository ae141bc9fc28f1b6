import type { FocusEvent, KeyboardEvent } from 'react';
import { isKeyboardHold } from './keyboardHold.ts';

/** For the element around an editor: ends the editing when the user goes elsewhere on the page or presses Escape. */
export const inlineEditorDismissHandlers = (finish: () => void) => ({
  onBlur({ currentTarget: root, target, relatedTarget: next }: FocusEvent) {
    if (next && (root.contains(next) || isKeyboardHold(next))) return;
    setTimeout(() => {
      // A field that went away took the focus with it: the user is still here.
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
