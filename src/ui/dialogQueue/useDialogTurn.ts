import { useEffect, useState } from 'react';
import { waitToOpen } from './openingTurns.ts';

/**
 * Whether a dialog that opens without a click may be open now. Once open, the dialog may stay open until `wantsToOpen`
 * becomes false.
 */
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
