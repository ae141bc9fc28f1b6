import { type RefObject, useEffect, useRef } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { MomentDay } from './groupMomentsByDay.ts';

interface RowInViewOptions {
  list: RefObject<HTMLElement | null>;
  selectedId?: number;
  /** Whether the list can be seen beside the moment. */
  enabled: boolean;
  /** What the list shows: the row may come with it later. */
  sections: MomentDay[];
}

/** Brings the row of the opened moment into the middle of the list, once for each moment. */
export function useSelectedRowInView(options: RowInViewOptions): void {
  const { list, selectedId, enabled, sections } = options;
  const shown = useRef<Element>(undefined);
  useEffect(() => {
    shown.current = undefined;
  }, [selectedId]);
  useEffect(() => {
    const scroller = list.current;
    if (!scroller || !enabled || selectedId === undefined) return undefined;
    // A list that has just been drawn finds its rows within a frame.
    const frame = requestAnimationFrame(() => {
      const row = scroller.querySelector(`[data-moment-id="${selectedId}"]`);
      if (!row || shown.current) return;
      row.closest('details')?.setAttribute('open', '');
      const { top, height } = row.getBoundingClientRect();
      const view = scroller.getBoundingClientRect();
      const middle = scroller.scrollTop + top - view.top - (view.height - height) / 2;
      const behavior = prefersReducedMotion() ? 'instant' : 'smooth';
      scroller.scrollTo({ top: Math.max(0, middle), behavior });
      shown.current = row;
    });
    return () => cancelAnimationFrame(frame);
  }, [list, selectedId, enabled, sections]);
}
