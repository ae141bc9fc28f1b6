import { useEffect, useState } from 'react';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';

const findPlace = () => document.getElementById('vl-detail-mobile-actions') ?? undefined;

/** The place in the header of the application where a phone shows what can be done with a moment. */
export function useMobileActions(isPage: boolean): HTMLElement | undefined {
  const { inWorkspace } = useSurroundings();
  const isNarrow = !useMediaQuery('(min-width: 64rem)');
  const [place, setPlace] = useState(findPlace);
  useEffect(() => {
    // The header comes and goes with the width of the window, in the same drawing as this.
    const frame = requestAnimationFrame(() => setPlace(findPlace()));
    return () => cancelAnimationFrame(frame);
  }, [isNarrow, inWorkspace]);
  return isPage && isNarrow && !inWorkspace ? place : undefined;
}
