import { type RefObject, startTransition, useLayoutEffect, useRef, useState } from 'react';
import { afterUserBlocking } from '#base/userBlocking.ts';

/**
 * Returns how many sections to render. A single column begins with the visible sections, so that the page stays
 * responsive.
 */
export function useRenderedSections(
  inOneColumn: boolean,
  count: number,
): [column: RefObject<HTMLDivElement | null>, rendered: number] {
  const column = useRef<HTMLDivElement>(null);
  const [rendered, setRendered] = useState(inOneColumn ? 1 : Infinity);

  useLayoutEffect(() => {
    if (rendered >= count) return undefined;
    const next = column.current?.querySelector(`[data-section-index="${rendered}"]`);
    const { top = 0, width = 0 } = next?.getBoundingClientRect() ?? {};
    if (width > 0 && top < window.innerHeight) {
      setRendered(rendered * 2);
      return undefined;
    }
    return afterUserBlocking(() => startTransition(() => setRendered(rendered + 1)));
  }, [rendered, count]);
  return [column, rendered];
}
