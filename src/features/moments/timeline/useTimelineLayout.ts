/*
 * Turns the page width, media queries and the user's choices into one description of how the page
 * is divided. The choices live in a single `ListState`. This hook decides when that state changes,
 * and the functions from `listState.ts` compute what it becomes. A change of space is handled
 * during rendering, a change of the assistant by a window event, and a user action by a returned
 * callback. The caller has to attach `measurePage`, `railButton` and `insideDrawer`, because
 * measuring, focus and outside presses depend on them.
 */
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { useOutsidePress } from '#ui/environment/useOutsidePress.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import {
  adaptToAssistant,
  adaptToSpace,
  fitList,
  type ListState,
  openFromRail,
  type PageSpace,
  togglePin,
} from './listState.ts';
import {
  clampTimelineListWidth,
  leastListWidth,
  maxTimelineListWidth,
  readTimelineListWidth,
  writeTimelineListWidth,
} from './listWidth.ts';

/**
 * The assistant event reports only later changes, so the starting value is read from the class on
 * the body.
 */
const firstListState = (): ListState => ({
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
  const [list, setList] = useState(firstListState);
  const [contentsExpanded, setContentsExpanded] = useState(false);
  const railButton = useRef<HTMLButtonElement>(null);

  const wide = useTabletOrWider();
  const isNarrow = !useMediaQuery('(min-width: 70rem)');
  const isMiddle = !useMediaQuery('(min-width: 80rem)');
  // Below 70rem both flags are true, so `isNarrow` has to be tested first. At 75rem only
  // `isMiddle` is true, which gives "middle".
  const space: PageSpace = {
    pageWidth,
    window: isNarrow ? 'narrow' : isMiddle ? 'middle' : 'broad',
    wide,
    selectedId,
  };
  const { constrained, compact, isTight, needsDrawer, exclusiveContents } = fitList(list, space);

  const [lastSpace, setLastSpace] = useState(space);
  // `space` is a new object on every render, so compare its fields. Comparing the objects
  // themselves would set state on each render without end.
  const isSameSpace = (Object.keys(space) as (keyof PageSpace)[]).every(
    (name) => space[name] === lastSpace[name],
  );
  // Setting state while rendering makes React render again before it paints, so the old division
  // never shows in the new space. `lastSpace` must change too, or this branch would run again.
  if (!isSameSpace) {
    setLastSpace(space);
    setList(adaptToSpace(list, lastSpace, space));
  }
  // Close the table of contents when the space for it changes.
  const contentsSpace = `${constrained} ${isNarrow}`;
  const [lastContentsSpace, setLastContentsSpace] = useState(contentsSpace);
  if (lastContentsSpace !== contentsSpace) {
    setLastContentsSpace(contentsSpace);
    setContentsExpanded(false);
  }

  useEffect(() => writeTimelineListWidth(preferredWidth), [preferredWidth]);

  // The listener is added once, so it must use the updater form. Reading `list` here would bring
  // back the state of the first render.
  useEffect(() => {
    const onAssistant = (event: Event) => {
      const { open } = (event as CustomEvent<{ open: boolean }>).detail;
      setList((current) => adaptToAssistant(current, open));
    };
    window.addEventListener('vorlane:assistant-drawer', onAssistant);
    return () => window.removeEventListener('vorlane:assistant-drawer', onAssistant);
  }, []);

  const closeDrawer = () => setList((current) => ({ ...current, drawerOpen: false }));
  const insideDrawer = useOutsidePress(list.drawerOpen, closeDrawer);
  // Escape returns the focus to the rail, while a press outside leaves it where the user pressed.
  useCloseByEscape(list.drawerOpen, () => {
    closeDrawer();
    railButton.current?.focus();
  });

  function collapse() {
    // Move the focus to the button that opens the list again, because the pressed button disappears.
    flushSync(() => setList({ ...list, collapsed: true, drawerOpen: false }));
    // `flushSync` has already updated the page, so the ref can point to the rail button. After an
    // ordinary update it could still be null, and the focus would be lost.
    railButton.current?.focus();
  }

  // A lack of space can collapse the list even while `list.collapsed` is false.
  const isCollapsed = !isEmpty && (list.collapsed || compact || isTight);
  return {
    measurePage,
    wide,
    /**
     * "empty" if there is nothing to show, "collapsed" if the list is only a narrow rail, or "split" if the list is
     * beside the moment.
     */
    layout: isEmpty ? 'empty' : isCollapsed ? 'collapsed' : 'split',
    constrained,
    pinned: list.pinned,
    drawerOpen: list.drawerOpen,
    /** Whether the list is shown as a drawer when it opens. */
    isDrawer: (list.collapsed || isTight) && !isEmpty,
    isListVisible: !isCollapsed || list.drawerOpen,
    railButton,
    insideDrawer,
    closeDrawer,
    collapse,
    togglePin: () => setList(togglePin(list, space)),
    pressRail: () => setList(openFromRail(list, needsDrawer)),
    listWidth: {
      width: clampTimelineListWidth(pageWidth, preferredWidth),
      min: leastListWidth,
      max: maxTimelineListWidth(pageWidth),
      // `width` above is clamped again on each render, so a page that is narrow for a while
      // doesn't overwrite the preferred width.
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
