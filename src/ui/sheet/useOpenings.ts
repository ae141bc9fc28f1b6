import { useState } from 'react';

/**
 * Returns how often a dialog was opened. Use the number as the `key` of the dialog's content, so that the content
 * starts afresh at each opening.
 */
export function useOpenings(open: boolean): number {
  const [openings, setOpenings] = useState({ open, count: 1 });
  if (openings.open !== open) setOpenings({ open, count: openings.count + (open ? 1 : 0) });
  return openings.count;
}
