import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { replaceQueryParam } from '#routing/navigation.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { type DetailTab, defaultDetailTab } from './rules/content.ts';

interface DetailTabInput {
  detail?: MomentDetail;
  processing: boolean;
  opensTranscript: boolean;
  /** Both panels scroll with what is around it. */
  rootRef: RefObject<HTMLElement | null>;
}

/** The tab that is shown. Each keeps its place while the other one is read. */
export function useDetailTab({ detail, processing, opensTranscript, rootRef }: DetailTabInput) {
  const [tab, showTab] = useState<DetailTab>(opensTranscript ? 'transcript' : 'summary');
  // What a moment opens on depends on what it holds; later changes of it leave the user alone.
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
    /** The open tab, pressed again, leads back to the title and the menu above it. */
    pressTab(next: DetailTab) {
      if (next === tab) scroller()?.scrollTo({ top: 0, behavior: 'instant' });
      else setTab(next);
    },
  };
}
