import { useLayoutEffect, useState, type RefObject } from 'react';
import { onSizeChange } from '#ui/geometry/layoutChanges.ts';
import { scrollParentOf } from './scrollParentOf.ts';

interface ListLayout {
  /** Whether it has been measured. */
  ready: boolean;
  /** None where the window scrolls. */
  scrollParent?: HTMLElement;
  /** What stands above the list inside of what scrolls. */
  margin: number;
}

/** Where a list stands inside of what scrolls it, as the page around it changes. */
export function useListLayout(list: RefObject<HTMLElement | null>): ListLayout {
  const [layout, setLayout] = useState<ListLayout>({ ready: false, margin: 0 });

  useLayoutEffect(() => {
    const element = list.current!;
    let known: ListLayout | undefined;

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
      const isSame = known?.scrollParent === scrollParent;
      if (known && isSame && Math.abs(known.margin - margin) < 1) return;
      known = { ready: true, scrollParent, margin };
      setLayout(known);
    }

    measure();
    // It changes its own size all the time while it scrolls. Right after that, measuring costs nothing.
    return onSizeChange([element], measure);
  }, [list]);
  return layout;
}
