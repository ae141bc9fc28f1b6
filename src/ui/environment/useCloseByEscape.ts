import { useEffect, useEffectEvent } from 'react';

/** What lies over the page, in the order in which it was opened. */
const layers: object[] = [];

/** Whether something lies over the page that Escape closes, as the back key of a phone then does, too. */
export const closesByEscape = (): boolean => layers.length > 0;

/** Lets Escape close what lies over the page, unless something in it has used the key. One press closes what was opened last. */
export function useCloseByEscape(isOpen: boolean, close: () => void): void {
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault();
    close();
  });
  useEffect(() => {
    if (!isOpen) return undefined;
    const listener = (event: KeyboardEvent) => {
      const isMeant = event.key === 'Escape' && layers.at(-1) === listener;
      if (isMeant && !event.defaultPrevented) closeByKey(event);
    };
    window.addEventListener('keydown', listener);
    layers.push(listener);
    return () => {
      window.removeEventListener('keydown', listener);
      layers.splice(layers.indexOf(listener), 1);
    };
  }, [isOpen]);
}
