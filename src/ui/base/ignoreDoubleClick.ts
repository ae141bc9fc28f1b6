import type { MouseEvent } from 'react';

/**
 * Returns a click handler that ignores the second click of a double click. On a button that toggles or restarts
 * something, the second click would undo the first.
 */
export const ignoreDoubleClick =
  (act: () => void) =>
  ({ detail }: MouseEvent): void => {
    if (detail < 2) act();
  };
