import { create } from 'zustand';
import type { ProfileChatArtifact } from '#features/assistant/chat/records.ts';
import { type NewReviewItem, useReviewPane } from '#features/assistant/reviewPane.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { setFrameMounted } from '#ui/toast/toastPlace.ts';
import {
  clampWidth,
  type HideableNavId,
  isHideableNav,
  loadShellLayoutPrefs,
  maxRememberedProjects,
  saveShellLayoutPrefs,
  type ShellLayoutPrefs,
  type ShellNavId,
  type ShellSection,
  shellSidebarWidth,
} from './prefs.ts';
import { reviewActions, type ReviewState } from './reviewActions.ts';
import { staleReviewArtifacts } from './reviewItems.ts';

interface ShellLayout extends ShellLayoutPrefs, ReviewState {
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
}

const without = <Item>(list: Item[], item: Item): Item[] => list.filter((other) => other !== item);

const toggled = <Item>(list: Item[], item: Item): Item[] =>
  list.includes(item) ? without(list, item) : [...list, item];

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
  const review = reviewActions(set, get, setAndStore);

  return {
    ...review,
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

    /** Closes the sidebar and the review pane if they cover the page, so that the user sees the page that opens. */
    uncoverPage() {
      set({ sidebarOverlay: false });
      if (get().reviewOpen && get().reviewFloats) review.setReviewOpen(false);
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
