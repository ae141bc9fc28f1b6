import { useEffect, useState } from 'react';

/**
 * Returns the element in the frame's header that a page may fill. The element is looked up again whenever `frame`
 * changes.
 */
export function useHeaderSlot(id: string, frame: string): HTMLElement | undefined {
  const [slot, setSlot] = useState(() => document.getElementById(id) ?? undefined);
  useEffect(() => {
    // The header is rendered together with the page, and may not be in the document yet.
    const drawn = requestAnimationFrame(() => setSlot(document.getElementById(id) ?? undefined));
    return () => cancelAnimationFrame(drawn);
  }, [id, frame]);
  return slot;
}
