import { useLayoutEffect, useState, type RefObject } from 'react';
import { onSizeChange } from '#ui/geometry/layoutChanges.ts';
import { scrollParentOf } from './scrollParentOf.ts';

interface ListLayout {
  /** Whether the position of the list has been measured. */
  ready: boolean;
  /** Undefined if the window scrolls. */
  scrollParent?: HTMLElement;
  /** Distance from the top of the scrolling content to the top of the list, in pixels. */
  margin: number;
}

/** Returns where a list begins in its scrolling element, and measures again when the page around it changes. */
export function useListLayout(list: RefObject<HTMLElement | null>): ListLayout {
  const [layout, setLayout] = useState<ListLayout>({ ready: false, margin: 0 });

  useLayoutEffect(() => {
    const element = list.current!;
    let measuredLayout: ListLayout | undefined;

    function measure() {
      const isHidden = element.getClientRects().length === 0;
      if (isHidden) return;
      const scrollParent = scrollParentOf(element);
      const { top } = element.getBoundingClientRect();
      const margin = scrollParent
        ? top -
          scrollParent.getBoundingClientRect().top -
          scrollParent.clientTop +
          scrollParent.scrollTop
        : top + window.scrollY;
      const isSame = measuredLayout?.scrollParent === scrollParent;
      if (measuredLayout && isSame && Math.abs(measuredLayout.margin - margin) < 1) return;
      measuredLayout = { ready: true, scrollParent, margin };
      setLayout(measuredLayout);
    }

    measure();
    // Measuring is cheap here, because the browser has just done the layout.
    return onSizeChange([element], measure);
  }, [list]);
  return layout;
}
