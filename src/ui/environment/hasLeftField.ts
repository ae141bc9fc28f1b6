import type { FocusEvent } from 'react';

/**
 * Whether a `blur` event means that the user has left the field, so that the typed text can be saved. A switch to
 * another window doesn't count, because the field gets the focus back afterwards.
 */
export const hasLeftField = ({ target }: FocusEvent): boolean =>
  document.hasFocus() && document.activeElement !== target;
