import type { FocusEvent } from 'react';

/**
 * For `onBlur` of a field that takes what was typed once its user goes elsewhere on the page. Who looks at another window
 * in the middle of a word is not done: the field has the focus again when they come back.
 */
export const hasLeftField = ({ target }: FocusEvent): boolean =>
  document.hasFocus() && document.activeElement !== target;
