import { useState } from 'react';

/**
 * Returns how often a dialog was opened. Use the number as the `key` of the dialog's content, so that the content
 * starts afresh at each opening.
 */
export function useOpenings(open: boolean): number {
  const [known, setKnown] = useState({ open, count: 1 });
  if (known.open !== open) setKnown({ open, count: known.count + (open ? 1 : 0) });
  return known.count;
}
