import { type RefObject, useEffect, useRef } from 'react';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { MomentDay } from './groupMomentsByDay.ts';

interface SelectedRowOptions {
  list: RefObject<HTMLElement | null>;
  selectedId?: number;
  /** Whether the list is visible beside the moment. */
  enabled: boolean;
  /** The content of the list. When it changes, the row is searched again. */
  sections: MomentDay[];
}

/** Scrolls the row of the selected moment into the middle of the list, once per moment. */
export function useSelectedRowInView({
  list,
  selectedId,
  enabled,
  sections,
}: SelectedRowOptions): void {
  const shown = useRef<Element>(undefined);
  useEffect(() => {
    shown.current = undefined;
  }, [selectedId]);
  useEffect(() => {
    const scroller = list.current;
    if (!scroller || !enabled || selectedId === undefined) return undefined;
    // Wait for the next frame, when a new list has rendered its rows.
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
