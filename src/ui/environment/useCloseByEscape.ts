import { useEffect, useEffectEvent } from 'react';

let open = 0;

/** Whether something lies over the page that Escape closes, as the back key of a phone then does, too. */
export const closesByEscape = (): boolean => open > 0;

/** Lets Escape close what lies over the page, unless something in it has used the key. One press closes one thing. */
export function useCloseByEscape(isOpen: boolean, close: () => void): void {
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    event.preventDefault();
    close();
  });
  useEffect(() => {
    if (!isOpen) return undefined;
    const listener = (event: KeyboardEvent) => closeByKey(event);
    window.addEventListener('keydown', listener);
    open += 1;
    return () => {
      window.removeEventListener('keydown', listener);
      open -= 1;
    };
  }, [isOpen]);
}
