import { useLayoutEffect } from 'react';
import { comingWindows } from './comingWindows.ts';

interface PendingDialogProps {
  open?: boolean;
  /** Why it will not come for now. */
  failure?: unknown;
}

/** In milliseconds. On a slow network the page must not wait longer for a window. */
const patience = 5000;

/** Stands for a window or a menu until its code has loaded: it counts as open. */
export function PendingDialog({ open = true, failure }: PendingDialogProps): null {
  const isComing = open && failure === undefined;
  useLayoutEffect(() => {
    if (!isComing) return undefined;
    const window = {};
    comingWindows.add(window);
    const forget = () => comingWindows.delete(window);
    const timer = setTimeout(forget, patience);
    return () => {
      clearTimeout(timer);
      forget();
    };
  }, [isComing]);
  return null;
}
