import { useLayoutEffect } from 'react';
import { loadingDialogs } from './loadingDialogs.ts';

interface PendingDialogProps {
  open?: boolean;
  /** The error with which loading failed. */
  failure?: unknown;
}

/** After this time, a loading dialog no longer counts as open, so that a slow network doesn't block the page. */
const patienceMs = 5000;

/** Rendered while the code of a dialog or menu is loading, so that the dialog already counts as open. */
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
