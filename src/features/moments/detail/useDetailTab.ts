import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useQueryParam } from '#routing/navigation.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { type DetailTab, defaultDetailTab } from './rules/content.ts';

interface DetailTabInput {
  detail?: MomentDetail;
  processing: boolean;
  /** Root element of the moment page. */
  rootRef: RefObject<HTMLElement | null>;
}

/** Returns the open tab, which the URL may name, and functions to change it. Each tab keeps its scroll position. */
export function useDetailTab({ detail, processing, rootRef }: DetailTabInput) {
  const [named, nameTab] = useQueryParam('tab');
  // Shown if the URL names no tab. Later changes of the moment don't switch the tab.
  const [first, setFirst] = useState<DetailTab>();
  if (detail && !first) setFirst(defaultDetailTab(detail, processing));
  const tab = named === 'transcript' || named === 'summary' ? named : (first ?? 'summary');

  const scrollPositions = useRef<Partial<Record<DetailTab, number>>>({});
  const shown = useRef(tab);
  const scroller = useCallback(() => {
    const region = rootRef.current?.querySelector('[data-detail-toolbar]');
    return region ? scrollParentOf(region) : undefined;
  }, [rootRef]);
  const setTab = useCallback(
    (next: DetailTab) => {
      scrollPositions.current[shown.current] = scroller()?.scrollTop;
      nameTab(next === first ? '' : next);
    },
    [scroller, nameTab, first],
  );
  useLayoutEffect(() => {
    if (shown.current === tab) return;
    shown.current = tab;
    scroller()?.scrollTo({ top: scrollPositions.current[tab] ?? 0, behavior: 'instant' });
  }, [tab, scroller]);

  return {
    tab,
    setTab,
    /** A click on the open tab scrolls back to the top of the page. */
    pressTab(next: DetailTab) {
      if (next === tab) scroller()?.scrollTo({ top: 0, behavior: 'instant' });
      else setTab(next);
    },
  };
}
