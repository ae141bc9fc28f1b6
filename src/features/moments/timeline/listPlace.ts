/** Where the list stands: beside the moment, folded to a rail, or over the page as a drawer. */
export interface ListPlace {
  collapsed: boolean;
  drawerOpen: boolean;
  /** Stays beside the moment whatever else needs room. */
  pinned: boolean;
  /** The assistant stands beside the page. */
  assistantOpen: boolean;
  /** Whether the list was folded already when the assistant opened. */
  collapsedBefore: boolean;
}

/** How much room there is, and for what. */
export interface PageRoom {
  /** 0 until it is known. */
  pageWidth: number;
  window: 'narrow' | 'middle' | 'broad';
  /** There can be a moment beside the list. */
  wide: boolean;
  selectedId?: number;
}

/** A narrower page, beside whatever stands there, has no room for a moment and the list. */
const leastForBoth = 760;

const isBelow = (width: number, limit: number) => width > 0 && width < limit;

export const isTimelineSpaceConstrained = (pageWidth: number): boolean => isBelow(pageWidth, 1280);

/** What the room leaves to the list and to the moment's table of contents. */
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

/** A drawer that nothing needs any more gives way to the list beside the moment. */
const dockIfThereIsRoom = (list: ListPlace, room: PageRoom): ListPlace =>
  list.drawerOpen && !timelineSpace(list, room).needsDrawer
    ? { ...list, collapsed: false, drawerOpen: false }
    : list;

/** The list after the room has changed. */
export function settleList(list: ListPlace, before: PageRoom, room: PageRoom): ListPlace {
  const isNewMoment = before.selectedId !== room.selectedId;
  const becomesCompact =
    timelineSpace(list, room).compact && (isNewMoment || !timelineSpace(list, before).compact);
  const settled = dockIfThereIsRoom(becomesCompact ? { ...list, collapsed: true } : list, room);
  return before.wide === room.wide ? settled : { ...settled, drawerOpen: false };
}

/** The assistant takes room when it opens, and gives it back when it closes. */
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

/** Pinned, the list stands beside the moment; released, it lies over the page if there is a moment to lie over. */
export const togglePin = (list: ListPlace, room: PageRoom): ListPlace =>
  dockIfThereIsRoom(
    { ...list, pinned: !list.pinned, collapsed: list.pinned, drawerOpen: list.pinned },
    room,
  );

/** From the rail, the list opens over the page where there is no room beside the moment. */
export const openFromRail = (list: ListPlace, needsDrawer: boolean): ListPlace =>
  needsDrawer ? { ...list, drawerOpen: !list.drawerOpen } : { ...list, collapsed: false };
