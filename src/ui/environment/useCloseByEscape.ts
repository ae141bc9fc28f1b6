import { createContext, useContext, useEffect, useEffectEvent } from 'react';

/** Holds what is open, in the order in which it was opened. */
export function stackLayers() {
  const layers: object[] = [];
  return {
    isAnyOpen: () => layers.length > 0,
    isOnTop: (layer: object) => layers.at(-1) === layer,
    /** Returns how to take it off again. */
    add(layer: object) {
      layers.push(layer);
      return () => void layers.splice(layers.indexOf(layer), 1);
    },
  };
}

const overPage = stackLayers();

/** A window over the page has layers of its own, and none while nobody sees it. */
export const LayersContext = createContext<ReturnType<typeof stackLayers> | undefined>(overPage);

/** Whether something lies over the page that Escape closes, as the back key of a phone then does, too. */
export const closesByEscape = overPage.isAnyOpen;

/** Lets Escape close what lies over the page, unless something in it has used the key. One press closes what was opened last. */
export function useCloseByEscape(isOpen: boolean, close: () => void): void {
  const layers = useContext(LayersContext);
  const closeByKey = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault();
    close();
  });
  useEffect(() => {
    if (!isOpen || !layers) return undefined;
    const listener = (event: KeyboardEvent) => {
      const isMeant = event.key === 'Escape' && layers.isOnTop(listener);
      if (isMeant && !event.defaultPrevented) closeByKey(event);
    };
    window.addEventListener('keydown', listener);
    const takeOff = layers.add(listener);
    return () => {
      window.removeEventListener('keydown', listener);
      takeOff();
    };
  }, [isOpen, layers]);
}
