import { createContext, useContext, useEffect, useEffectEvent, useMemo } from 'react';

/** Holds what is open, by numbers that rise with each that opens. */
export function stackLayers() {
  const layers = new Set<number>();
  return {
    isAnyOpen: () => layers.size > 0,
    isOnTop: (layer: number) => layer === Math.max(...layers),
    /** Returns how to take it off again. */
    add(layer: number) {
      layers.add(layer);
      return () => void layers.delete(layer);
    },
  };
}

let opened = 0;

const overPage = stackLayers();

/** A window over the page has layers of its own, and none while nobody sees it. */
export const LayersContext = createContext<ReturnType<typeof stackLayers> | undefined>(overPage);

/** Whether something lies over the page that Escape closes, as the back key of a phone then does, too. */
export const closesByEscape = overPage.isAnyOpen;

/** Lets Escape close what lies over the page, unless something in it has used the key. One press closes what was opened last. */
export function useCloseByEscape(isOpen: boolean, close: () => void): void {
  const layers = useContext(LayersContext);
  // Numbered while it is drawn: what lies in another layer is drawn after that one, but has its effects before.
  const layer = useMemo(() => (isOpen ? ++opened : 0), [isOpen]);
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault();
    close();
  });
  useEffect(() => {
    if (!layer || !layers) return undefined;
    const listener = (event: KeyboardEvent) => {
      const isMeant = event.key === 'Escape' && layers.isOnTop(layer);
      if (isMeant && !event.defaultPrevented) closeByKey(event);
    };
    window.addEventListener('keydown', listener);
    const takeOff = layers.add(layer);
    return () => {
      window.removeEventListener('keydown', listener);
      takeOff();
    };
  }, [layer, layers]);
}
