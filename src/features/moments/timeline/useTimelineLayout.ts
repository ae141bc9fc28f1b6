import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { useOutsidePress } from '#ui/environment/useOutsidePress.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import {
  type ListPlace,
  moveForAssistant,
  openFromRail,
  type PageRoom,
  settleList,
  timelineSpace,
  togglePin,
} from './listPlace.ts';
import {
  clampTimelineListWidth,
  leastListWidth,
  maxTimelineListWidth,
  readTimelineListWidth,
  writeTimelineListWidth,
} from './listWidth.ts';

const firstPlace = (): ListPlace => ({
  collapsed: false,
  drawerOpen: false,
  pinned: false,
  assistantOpen: document.body.classList.contains('vl-assistant-drawer-open'),
  collapsedBefore: false,
});

interface LayoutOptions {
  selectedId?: number;
  /** Whether there is neither a list nor a moment to show. */
  isEmpty: boolean;
}

/** Divides the page between the list and the selected moment. */
export function useTimelineLayout({ selectedId, isEmpty }: LayoutOptions) {
  const [measurePage, pageWidth] = useElementWidth();
  const [preferredWidth, setPreferredWidth] = useState(readTimelineListWidth);
  const [list, setList] = useState(firstPlace);
  const [contentsExpanded, setContentsExpanded] = useState(false);
  const railButton = useRef<HTMLButtonElement>(null);

  const wide = useTabletOrWider();
  const isNarrow = !useMediaQuery('(min-width: 70rem)');
  const isMiddle = !useMediaQuery('(min-width: 80rem)');
  const room: PageRoom = {
    pageWidth,
    window: isNarrow ? 'narrow' : isMiddle ? 'middle' : 'broad',
    wide,
    selectedId,
  };
  const [known, setKnown] = useState(room);
  const space = timelineSpace(list, room);
  const { constrained, needsDrawer, exclusiveContents } = space;
  const isSameRoom = (Object.keys(room) as (keyof PageRoom)[]).every(
    (name) => room[name] === known[name],
  );
  if (!isSameRoom) {
    setKnown(room);
    setList(settleList(list, known, room));
  }
  const contentsKey = `${constrained} ${isNarrow}`;
  const [knownContents, setKnownContents] = useState(contentsKey);
  if (knownContents !== contentsKey) {
    setKnownContents(contentsKey);
    setContentsExpanded(false);
  }

  useEffect(() => writeTimelineListWidth(preferredWidth), [preferredWidth]);

  useEffect(() => {
    const follow = (event: Event) => {
      const { open } = (event as CustomEvent<{ open: boolean }>).detail;
      setList((current) => moveForAssistant(current, open));
    };
    window.addEventListener('vorlane:assistant-drawer', follow);
    return () => window.removeEventListener('vorlane:assistant-drawer', follow);
  }, []);

  const closeDrawer = () => setList((current) => ({ ...current, drawerOpen: false }));
  const insideDrawer = useOutsidePress(list.drawerOpen, closeDrawer);
  useCloseByEscape(list.drawerOpen, () => {
    closeDrawer();
    railButton.current?.focus();
  });

  function collapse() {
    // Move the focus to the button that opens the list again, because the pressed button disappears.
    flushSync(() => setList({ ...list, collapsed: true, drawerOpen: false }));
    railButton.current?.focus();
  }

  const isFolded = !isEmpty && (list.collapsed || space.compact || space.isTight);
  return {
    measurePage,
    wide,
    /**
     * "empty" if there is nothing to show, "collapsed" if the list is only a narrow rail, or "split" if the list is
     * beside the moment.
     */
    layout: isEmpty ? 'empty' : isFolded ? 'collapsed' : 'split',
    constrained,
    pinned: list.pinned,
    drawerOpen: list.drawerOpen,
    /** Whether the list is shown as a drawer when it opens. */
    isDrawer: (list.collapsed || space.isTight) && !isEmpty,
    isListVisible: !isFolded || list.drawerOpen,
    railButton,
    insideDrawer,
    closeDrawer,
    collapse,
    togglePin: () => setList(togglePin(list, room)),
    pressRail: () => setList(openFromRail(list, needsDrawer)),
    listWidth: {
      width: clampTimelineListWidth(pageWidth, preferredWidth),
      min: leastListWidth,
      max: maxTimelineListWidth(pageWidth),
      onResize: (width: number) => setPreferredWidth(clampTimelineListWidth(pageWidth, width)),
      onReset: () => setPreferredWidth(undefined),
    },
    contents: {
      tableOfContentsMode: exclusiveContents ? ('exclusive' as const) : ('inline' as const),
      tableOfContentsExpanded: contentsExpanded,
      onTableOfContentsExpandedChange: setContentsExpanded,
    },
  };
}
