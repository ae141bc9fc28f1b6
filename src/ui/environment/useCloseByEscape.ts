import { createContext, useContext, useEffect, useEffectEvent, useMemo } from 'react';

/**
 * Creates a list of the open layers, such as a calendar over the page. A layer that opens later has a higher number.
 */
export function stackLayers() {
  const layers = new Set<number>();
  return {
    isAnyOpen: () => layers.size > 0,
    isOnTop: (layer: number) => layer === Math.max(...layers),
    /** Adds a layer, and returns a function that removes this layer. */
    add(layer: number) {
      layers.add(layer);
      return () => void layers.delete(layer);
    },
  };
}

let opened = 0;

const overPage = stackLayers();

/**
 * The list to which the components inside add their layers. A floating window has its own list, and none while the
 * window is hidden.
 */
export const LayersContext = createContext<ReturnType<typeof stackLayers> | undefined>(overPage);

/** Whether a layer is open that Escape closes. The back button of a phone closes the layer, too. */
export const closesByEscape = overPage.isAnyOpen;

/**
 * Closes a layer when the user presses Escape, if this layer was opened last and no element inside has handled the key.
 */
export function useCloseByEscape(isOpen: boolean, close: () => void): void {
  const layers = useContext(LayersContext);
  // Number the layers during rendering. A nested layer renders after the layer around it, but its effects run first.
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
