import { useEffect, useEffectEvent } from 'react';

/** Lets Escape close what lies over the page, unless something in it has used the key. One press closes one thing. */
export function useCloseByEscape(open: boolean, close: () => void): void {
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    event.preventDefault();
    close();
  });
  useEffect(() => {
    if (!open) return undefined;
    const listener = (event: KeyboardEvent) => closeByKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, [open]);
}
