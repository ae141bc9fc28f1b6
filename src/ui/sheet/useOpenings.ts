import { useState } from 'react';

/**
 * Counts how often a window was opened. What it holds stays there while it leaves, and begins anew under another key when
 * somebody opens it again meanwhile.
 */
export function useOpenings(open: boolean): number {
  const [known, setKnown] = useState({ open, count: 1 });
  if (known.open !== open) setKnown({ open, count: known.count + (open ? 1 : 0) });
  return known.count;
}
