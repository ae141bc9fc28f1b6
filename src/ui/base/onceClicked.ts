import type { MouseEvent } from 'react';

/** For buttons that take back what they have done, or begin it anew: whoever clicks twice out of habit wants it done. */
export const onceClicked =
  (act: () => void) =>
  ({ detail }: MouseEvent): void => {
    if (detail < 2) act();
  };
