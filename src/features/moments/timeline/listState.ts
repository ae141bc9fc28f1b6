/** How the page shows the list: beside the moment, collapsed to a narrow rail, or as a drawer over the page. */
export interface ListState {
  collapsed: boolean;
  drawerOpen: boolean;
  /** Whether the user has pinned the list, so that it never collapses automatically. */
  pinned: boolean;
  assistantOpen: boolean;
  /** Whether the list was already collapsed when the assistant opened. */
  collapsedBefore: boolean;
}

/** The space that the list and the moment can share. */
export interface PageSpace {
  /** In pixels, or 0 until the page has been measured. */
  pageWidth: number;
  window: 'narrow' | 'middle' | 'broad';
  /** Whether the window is wide enough for a moment beside the list. */
  wide: boolean;
  selectedId?: number;
}

const isBelow = (width: number, limit: number) => width > 0 && width < limit;

export const isTimelineSpaceConstrained = (pageWidth: number): boolean => isBelow(pageWidth, 1280);

/** Decides how the list and the moment's table of contents fit into the available space. */
export function fitList(list: ListState, { pageWidth, window, wide, selectedId }: PageSpace) {
  const isBesideAssistant = list.assistantOpen && wide;
  const hasMoment = selectedId !== undefined;
  const mayCollapse = !list.pinned && hasMoment;

  const constrained =
    isBesideAssistant &&
    window !== 'narrow' &&
    (window === 'middle' || isTimelineSpaceConstrained(pageWidth));
  const isNarrowPage = isBelow(pageWidth, 1080);
  const compact = isBesideAssistant && mayCollapse && isNarrowPage;
  const isTight = wide && mayCollapse && isBelow(pageWidth, 760);
  return {
    /** Whether the assistant leaves too little space for the list, the moment and its table of contents. */
    constrained,
    /** Whether the assistant leaves too little space for the list and the moment. */
    compact,
    /** Whether there is too little space for the list and the moment, even without the assistant. */
    isTight,
    /** Whether the list opens as a drawer over the moment. */
    needsDrawer: mayCollapse && (list.drawerOpen || compact || constrained || isTight),
    /** Whether the table of contents stays closed until the user opens it. */
    exclusiveContents: constrained && !isNarrowPage,
  };
}

/** Shows the list beside the moment if there is enough space. Otherwise, the list stays a drawer. */
const dockIfItFits = (list: ListState, space: PageSpace): ListState =>
  list.drawerOpen && !fitList(list, space).needsDrawer
    ? { ...list, collapsed: false, drawerOpen: false }
    : list;

/** Returns the list after the available space or the selected moment has changed. */
export function adaptToSpace(list: ListState, before: PageSpace, space: PageSpace): ListState {
  const isNewMoment = before.selectedId !== space.selectedId;
  const becomesCompact =
    fitList(list, space).compact && (isNewMoment || !fitList(list, before).compact);
  const adapted = dockIfItFits(becomesCompact ? { ...list, collapsed: true } : list, space);
  return before.wide === space.wide ? adapted : { ...adapted, drawerOpen: false };
}

/** Collapses the list when the assistant opens, and restores it when the assistant closes. */
export function adaptToAssistant(list: ListState, assistantOpen: boolean): ListState {
  if (list.pinned || list.assistantOpen === assistantOpen) return { ...list, assistantOpen };
  return {
    ...list,
    assistantOpen,
    drawerOpen: false,
    collapsed: assistantOpen || list.collapsedBefore,
    collapsedBefore: assistantOpen ? list.collapsed : list.collapsedBefore,
  };
}

/** Pins the list beside the moment, or releases it. A released list becomes a drawer if a moment is open. */
export const togglePin = (list: ListState, space: PageSpace): ListState =>
  dockIfItFits(
    { ...list, pinned: !list.pinned, collapsed: list.pinned, drawerOpen: list.pinned },
    space,
  );

/** Opens the list from the rail. Without enough space beside the moment, the list opens as a drawer. */
export const openFromRail = (list: ListState, needsDrawer: boolean): ListState =>
  needsDrawer ? { ...list, drawerOpen: !list.drawerOpen } : { ...list, collapsed: false };
