import { create } from 'zustand';
import type { ProfileChatArtifact } from '#features/assistant/chat/records.ts';
import { type NewReviewItem, useReviewPane } from '#features/assistant/reviewPane.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { setFrameMounted } from '#ui/toast/toastPlace.ts';
import { canCloseReviewItems, hasReviewCloseGuard } from './closeGuards.ts';
import {
  clampWidth,
  type HideableNavId,
  isHideableNav,
  loadShellLayoutPrefs,
  maxRememberedProjects,
  reviewPaneWidth,
  saveShellLayoutPrefs,
  type ShellLayoutPrefs,
  type ShellNavId,
  type ShellSection,
  shellSidebarWidth,
} from './prefs.ts';
import {
  type ReviewItem,
  reviewItemId,
  reviewItemTitle,
  staleReviewArtifacts,
} from './reviewItems.ts';

interface ShellLayout extends ShellLayoutPrefs {
  /** Whether the page is in the workspace frame. */
  active: boolean;
  /** Whether the frame is narrow, so that the sidebar is an overlay. */
  tablet: boolean;
  sidebarOverlay: boolean;
  paletteOpen: boolean;
  /** The query with which the palette opens. */
  paletteWords: string;
  /** Whether the sidebar shows the form for a new project. */
  creatingProject: boolean;
  reviewItems: ReviewItem[];
  reviewActiveId?: string;
  /** Set after the user has opened a review item, until its tab has the focus. */
  reviewAwaitsFocus: boolean;
  /** Whether the review pane covers the page, because there is no room beside it. */
  reviewFloats: boolean;
}

const maxReviewItems = 8;
let lastSeq = 0;

const without = <Item>(list: Item[], item: Item): Item[] => list.filter((other) => other !== item);

const toggled = <Item>(list: Item[], item: Item): Item[] =>
  list.includes(item) ? without(list, item) : [...list, item];

/** Removes the oldest item if there are too many. The visible item stays if it has unsaved work. */
function withinLimit(items: ReviewItem[], activeId?: string): ReviewItem[] {
  if (items.length <= maxReviewItems) return items;
  const dropped = items.find(({ id }) => id !== activeId || !hasReviewCloseGuard(id));
  return items.filter((item) => item !== dropped);
}

export const useShellLayoutStore = create<ShellLayout & ReturnType<typeof actions>>()(
  (set, get) => ({
    ...loadShellLayoutPrefs(),
    active: false,
    tablet: false,
    sidebarOverlay: false,
    paletteOpen: false,
    paletteWords: '',
    creatingProject: false,
    reviewItems: [],
    reviewAwaitsFocus: false,
    reviewFloats: false,
    ...actions(set, get),
  }),
);

function actions(set: (change: Partial<ShellLayout>) => void, get: () => ShellLayout) {
  const setAndStore = (change: Partial<ShellLayoutPrefs>) => {
    set(change);
    // Another tab may have changed the stored layout, so add the change to what is stored now.
    saveShellLayoutPrefs({ ...loadShellLayoutPrefs(), ...change });
  };
  const mayLeaveActive = () => {
    const { reviewActiveId } = get();
    return !reviewActiveId || canCloseReviewItems([reviewActiveId]);
  };
  const setReviewOpen = (open: boolean) => {
    if (!open && get().reviewOpen && !mayLeaveActive()) return;
    setAndStore({ reviewOpen: open });
  };

  return {
    setActive(active: boolean, narrow = false) {
      set({ active, tablet: active && narrow, sidebarOverlay: false });
      // After a reload, the pane is empty, so close it.
      if (get().reviewItems.length === 0) set({ reviewOpen: false });
      setFrameMounted(active);
    },
    setSidebarOverlay: (sidebarOverlay: boolean) => set({ sidebarOverlay }),
    setPaletteOpen: (paletteOpen: boolean, paletteWords = '') => set({ paletteOpen, paletteWords }),
    togglePalette: () => set({ paletteOpen: !get().paletteOpen, paletteWords: '' }),
    setCreatingProject: (creatingProject: boolean) => set({ creatingProject }),

    setSidebarWidth: (width: number) =>
      setAndStore({ sidebarWidth: clampWidth(width, shellSidebarWidth) }),
    toggleSidebar() {
      const { tablet, sidebarOverlay, sidebarCollapsed } = get();
      if (tablet) set({ sidebarOverlay: !sidebarOverlay });
      else setAndStore({ sidebarCollapsed: !sidebarCollapsed });
    },
    toggleProject(id: string, open = !get().expandedProjects.includes(id)) {
      const others = without(get().expandedProjects, id);
      setAndStore({ expandedProjects: open ? [...others, id] : others });
    },
    /** Switches a project between its files and its threads, and expands it in the sidebar. */
    toggleProjectView(id: string) {
      const { projectFileViews, expandedProjects } = get();
      setAndStore({
        projectFileViews: toggled(projectFileViews, id).slice(-maxRememberedProjects),
        expandedProjects: [...without(expandedProjects, id), id],
      });
    },
    toggleSection: (id: ShellSection) =>
      setAndStore({ collapsedSections: toggled(get().collapsedSections, id) }),
    toggleNav(id: ShellNavId) {
      if (isHideableNav(id))
        setAndStore({ hiddenNav: toggled<HideableNavId>(get().hiddenNav, id) });
    },

    setReviewWidth: (width: number) =>
      setAndStore({ reviewWidth: clampWidth(width, reviewPaneWidth) }),
    setReviewOpen,
    setReviewFloats: (reviewFloats: boolean) => set({ reviewFloats }),
    /** Closes the sidebar and the review pane if they cover the page, so that the user sees the page that opens. */
    uncoverPage() {
      set({ sidebarOverlay: false });
      if (get().reviewOpen && get().reviewFloats) setReviewOpen(false);
    },
    toggleReview: () => setReviewOpen(!get().reviewOpen),
    /**
     * Opens the item in the review pane, and returns its id. With `background`, the visible item and a closed pane stay
     * as they are.
     */
    openInReview(item: NewReviewItem, { background = false } = {}): string {
      const id = reviewItemId(item);
      const opened: ReviewItem = { ...item, id, title: reviewItemTitle(item), seq: ++lastSeq };
      const { reviewItems, reviewActiveId } = get();
      const items = reviewItems.some((open) => open.id === id)
        ? reviewItems.map((open) => (open.id === id ? opened : open))
        : withinLimit([...reviewItems, opened], reviewActiveId);
      const activeStays =
        reviewActiveId !== id &&
        items.some((open) => open.id === reviewActiveId) &&
        (background || !mayLeaveActive());
      set({ reviewItems: items, reviewActiveId: activeStays ? reviewActiveId : id });
      if (background) return id;
      set({ reviewAwaitsFocus: true });
      setAndStore({ reviewOpen: true });
      return id;
    },
    activateReview(id: string) {
      const { reviewItems, reviewActiveId } = get();
      if (id === reviewActiveId || !reviewItems.some((item) => item.id === id)) return;
      if (mayLeaveActive()) set({ reviewActiveId: id });
    },
    closeReview(id: string) {
      const { reviewItems, reviewActiveId } = get();
      const index = reviewItems.findIndex((item) => item.id === id);
      if (index < 0 || !canCloseReviewItems([id])) return;
      const items = reviewItems.toSpliced(index, 1);
      const neighbour = items[index] ?? items.at(-1);
      set({
        reviewItems: items,
        reviewActiveId: id === reviewActiveId ? neighbour?.id : reviewActiveId,
      });
      if (items.length === 0) setAndStore({ reviewOpen: false });
    },
  };
}

onSessionReset(() =>
  useShellLayoutStore.setState({
    reviewItems: [],
    reviewActiveId: undefined,
    paletteOpen: false,
    paletteWords: '',
    creatingProject: false,
    sidebarOverlay: false,
  }),
);

/** Lets the assistant open items in the review pane while the workspace frame is visible. */
useShellLayoutStore.subscribe(({ active, reviewOpen, openInReview }, before) => {
  if (active === before.active && reviewOpen === before.reviewOpen) return;
  const refresh = (artifacts: ProfileChatArtifact[]) => {
    for (const artifact of staleReviewArtifacts(
      useShellLayoutStore.getState().reviewItems,
      artifacts,
    ))
      openInReview({ kind: 'artifact', artifact }, { background: true });
  };
  useReviewPane.setState({
    pane: active ? { isOpen: reviewOpen, open: openInReview, refresh } : undefined,
  });
});

/** Opens the item in the review pane and returns its id, or undefined if there is no pane. */
export function openInShellReview(item: NewReviewItem): string | undefined {
  const { active, openInReview } = useShellLayoutStore.getState();
  return active ? openInReview(item) : undefined;
}

export const isSidebarCollapsed = (
  state: Pick<ShellLayout, 'tablet' | 'sidebarOverlay' | 'sidebarCollapsed'>,
): boolean => (state.tablet ? !state.sidebarOverlay : state.sidebarCollapsed);
