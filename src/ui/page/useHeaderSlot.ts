import { useEffect, useState } from 'react';

/** The element in the header of the application's frame that a page may fill. It comes and goes with what `frame` names. */
export function useHeaderSlot(id: string, frame: string): HTMLElement | undefined {
  const [place, setPlace] = useState(() => document.getElementById(id) ?? undefined);
  useEffect(() => {
    // The header is drawn together with this, and may not be there yet.
    const drawn = requestAnimationFrame(() => setPlace(document.getElementById(id) ?? undefined));
    return () => cancelAnimationFrame(drawn);
  }, [id, frame]);
  return place;
}
