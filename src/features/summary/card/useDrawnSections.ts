import { type RefObject, startTransition, useLayoutEffect, useRef, useState } from 'react';
import { whenFree } from '#base/awaited.ts';

/** How many sections are drawn: in one column those that the window shows at once, the others frame by frame. */
export function useDrawnSections(
  inOneColumn: boolean,
  count: number,
): [column: RefObject<HTMLDivElement | null>, drawn: number] {
  const column = useRef<HTMLDivElement>(null);
  const [drawn, setDrawn] = useState(inOneColumn ? 1 : Infinity);

  useLayoutEffect(() => {
    if (drawn >= count) return undefined;
    const next = column.current?.querySelector(`[data-section-index="${drawn}"]`);
    const { top = 0, width = 0 } = next?.getBoundingClientRect() ?? {};
    if (width > 0 && top < window.innerHeight) {
      setDrawn(drawn * 2);
      return undefined;
    }
    return whenFree(() => startTransition(() => setDrawn(drawn + 1)));
  }, [drawn, count]);
  return [column, drawn];
}
