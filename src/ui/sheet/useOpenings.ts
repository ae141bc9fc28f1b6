import { useState } from 'react';

/**
 * Returns how often a dialog was opened, as a `key` for its content. So the content stays while the dialog is closing,
 * and starts afresh when the dialog opens again.
 */
export function useOpenings(open: boolean): number {
  const [known, setKnown] = useState({ open, count: 1 });
  if (known.open !== open) setKnown({ open, count: known.count + (open ? 1 : 0) });
  return known.count;
}
