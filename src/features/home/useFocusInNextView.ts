import { useEffect, useRef } from 'react';

/** Lets the keyboard go on in the page when the view that had the focus makes room for another. */
export function useFocusInNextView(view: string): void {
  const shown = useRef(view);
  useEffect(() => {
    if (shown.current === view) return;
    shown.current = view;
    if (document.activeElement !== document.body) return;
    document.getElementById('vl-main')?.focus({ preventScroll: true });
  }, [view]);
}
