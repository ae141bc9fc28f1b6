import { useLayoutEffect } from 'react';
import { loadingDialogs } from './loadingDialogs.ts';

interface PendingDialogProps {
  open?: boolean;
  /** Why it will not come for now. */
  failure?: unknown;
}

/** On a slow network, the page doesn't wait longer for a window. */
const patienceMs = 5000;

/** Stands for a window or a menu until its code has loaded: it counts as open. */
export function PendingDialog({ open = true, failure }: PendingDialogProps): null {
  const isComing = open && failure === undefined;
  useLayoutEffect(() => {
    if (!isComing) return undefined;
    const window = {};
    loadingDialogs.add(window);
    const forget = () => loadingDialogs.delete(window);
    const timer = setTimeout(forget, patienceMs);
    return () => {
      clearTimeout(timer);
      forget();
    };
  }, [isComing]);
  return null;
}
