import { createContext, useContext, useEffect, useEffectEvent } from 'react';

/** How much is open that Escape closes. */
interface Layers {
  open: number;
}

const ofPage: Layers = { open: 0 };

/** A window over the page has layers of its own, and none while nobody sees it. */
export const LayersContext = createContext<Layers | undefined>(ofPage);

/** Whether something lies over the page that Escape closes, as the back key of a phone then does, too. */
export const closesByEscape = (): boolean => ofPage.open > 0;

/** Lets Escape close what lies over the page, unless something in it has used the key. One press closes one thing. */
export function useCloseByEscape(isOpen: boolean, close: () => void): void {
  const layers = useContext(LayersContext);
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented) return;
    event.preventDefault();
    close();
  });
  useEffect(() => {
    if (!isOpen || !layers) return undefined;
    const listener = (event: KeyboardEvent) => closeByKey(event);
    window.addEventListener('keydown', listener);
    layers.open += 1;
    return () => {
      window.removeEventListener('keydown', listener);
      layers.open -= 1;
    };
  }, [isOpen, layers]);
}
