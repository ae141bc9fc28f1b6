import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { replaceQueryParam } from '#routing/navigation.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { type DetailTab, defaultDetailTab } from './rules/content.ts';

interface DetailTabInput {
  detail?: MomentDetail;
  processing: boolean;
  opensTranscript: boolean;
  /** Root element of the moment page. */
  rootRef: RefObject<HTMLElement | null>;
}

/** Returns the open tab and functions to change it. Each tab keeps its scroll position. */
export function useDetailTab({ detail, processing, opensTranscript, rootRef }: DetailTabInput) {
  const [tab, showTab] = useState<DetailTab>(opensTranscript ? 'transcript' : 'summary');
  // Whether the first tab has been selected. Later changes of the moment don't switch the tab.
  const [chosen, setChosen] = useState(opensTranscript);
  if (detail && !chosen) {
    setChosen(true);
    showTab(defaultDetailTab(detail, processing));
  }

  const places = useRef<Partial<Record<DetailTab, number>>>({});
  const shown = useRef(tab);
  const scroller = useCallback(() => {
    const region = rootRef.current?.querySelector('[data-detail-toolbar]');
    return region ? scrollParentOf(region) : undefined;
  }, [rootRef]);
  const setTab = useCallback(
    (next: DetailTab) => {
      places.current[shown.current] = scroller()?.scrollTop;
      showTab(next);
      replaceQueryParam('tab', next === 'transcript' ? next : '');
    },
    [scroller],
  );
  useLayoutEffect(() => {
    if (shown.current === tab) return;
    shown.current = tab;
    scroller()?.scrollTo({ top: places.current[tab] ?? 0, behavior: 'instant' });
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
