/** How the page shows the list: beside the moment, collapsed to a narrow rail, or as a drawer over the page. */
export interface ListPlace {
  collapsed: boolean;
  drawerOpen: boolean;
  /** Whether the user has pinned the list, so that it never collapses automatically. */
  pinned: boolean;
  assistantOpen: boolean;
  /** Whether the list was already collapsed when the assistant opened. */
  collapsedBefore: boolean;
}

/** The space that the list and the moment can share. */
export interface PageRoom {
  /** In pixels, or 0 until the page has been measured. */
  pageWidth: number;
  window: 'narrow' | 'middle' | 'broad';
  /** Whether the window is wide enough for a moment beside the list. */
  wide: boolean;
  selectedId?: number;
}

/** The minimum width of the page in pixels for showing a moment beside the list. */
const leastForBoth = 760;

const isBelow = (width: number, limit: number) => width > 0 && width < limit;

export const isTimelineSpaceConstrained = (pageWidth: number): boolean => isBelow(pageWidth, 1280);

/** Decides how the list and the moment's table of contents fit into the available space. */
export function timelineSpace(list: ListPlace, room: PageRoom) {
  const { pageWidth, window, wide } = room;
  const hasMoment = room.selectedId !== undefined;
  const isNarrowPage = isBelow(pageWidth, 1080);
  const constrained =
    list.assistantOpen &&
    wide &&
    window !== 'narrow' &&
    (window === 'middle' || isTimelineSpaceConstrained(pageWidth));
  const compact = list.assistantOpen && !list.pinned && wide && hasMoment && isNarrowPage;
  const isTight = !list.pinned && wide && hasMoment && isBelow(pageWidth, leastForBoth);
  const needsDrawer =
    !list.pinned && hasMoment && (list.drawerOpen || compact || constrained || isTight);
  const exclusiveContents = constrained && !isNarrowPage;
  return { constrained, compact, isTight, needsDrawer, exclusiveContents };
}

/** Shows the list beside the moment if there is enough space. Otherwise, the list stays a drawer. */
const dockIfThereIsRoom = (list: ListPlace, room: PageRoom): ListPlace =>
  list.drawerOpen && !timelineSpace(list, room).needsDrawer
    ? { ...list, collapsed: false, drawerOpen: false }
    : list;

/** Returns the list after the available space or the selected moment has changed. */
export function settleList(list: ListPlace, before: PageRoom, room: PageRoom): ListPlace {
  const isNewMoment = before.selectedId !== room.selectedId;
  const becomesCompact =
    timelineSpace(list, room).compact && (isNewMoment || !timelineSpace(list, before).compact);
  const settled = dockIfThereIsRoom(becomesCompact ? { ...list, collapsed: true } : list, room);
  return before.wide === room.wide ? settled : { ...settled, drawerOpen: false };
}

/** Collapses the list when the assistant opens, and restores it when the assistant closes. */
export function moveForAssistant(list: ListPlace, assistantOpen: boolean): ListPlace {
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
export const togglePin = (list: ListPlace, room: PageRoom): ListPlace =>
  dockIfThereIsRoom(
    { ...list, pinned: !list.pinned, collapsed: list.pinned, drawerOpen: list.pinned },
    room,
  );

/** Opens the list from the rail. Without enough space beside the moment, the list opens as a drawer. */
export const openFromRail = (list: ListPlace, needsDrawer: boolean): ListPlace =>
  needsDrawer ? { ...list, drawerOpen: !list.drawerOpen } : { ...list, collapsed: false };
