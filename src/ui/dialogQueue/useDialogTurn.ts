import { useEffect, useState } from 'react';
import { waitToOpen } from './openingTurns.ts';

/** For a window that opens by itself: whether it may be open now. It keeps its turn for as long as it wants it. */
export function useDialogTurn(wantsToOpen: boolean, { urgent = false } = {}): boolean {
  const [mayOpen, setMayOpen] = useState(false);
  useEffect(() => {
    if (!wantsToOpen) return undefined;
    const leave = waitToOpen(() => setMayOpen(true), { urgent });
    return () => {
      leave();
      setMayOpen(false);
    };
  }, [wantsToOpen, urgent]);
  return wantsToOpen && mayOpen;
}
