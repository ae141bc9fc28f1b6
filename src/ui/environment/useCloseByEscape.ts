import { createContext, useContext, useEffect, useEffectEvent } from 'react';

/** Counts what is open and closed by Escape. */
export function countLayers() {
  let count = 0;
  return {
    isAnyOpen: () => count > 0,
    /** Returns how to take it off again. */
    add() {
      count += 1;
      return () => void (count -= 1);
    },
  };
}

const ofPage = countLayers();

/** A window over the page has layers of its own, and none while nobody sees it. */
export const LayersContext = createContext<ReturnType<typeof countLayers> | undefined>(ofPage);

/** Whether something lies over the page that Escape closes, as the back key of a phone then does, too. */
export const closesByEscape = ofPage.isAnyOpen;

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
    const takeOff = layers.add();
    return () => {
      window.removeEventListener('keydown', listener);
      takeOff();
    };
  }, [isOpen, layers]);
}
