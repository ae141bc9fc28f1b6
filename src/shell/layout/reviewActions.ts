import type { NewReviewItem } from '#features/assistant/reviewPane.ts';
import { canCloseReviewItems, hasReviewCloseGuard } from './closeGuards.ts';
import { clampWidth, reviewPaneWidth, type ShellLayoutPrefs } from './prefs.ts';
import { type ReviewItem, reviewItemId, reviewItemTitle } from './reviewItems.ts';

/** The state of the review pane, except what is stored on this device. */
export interface ReviewState {
  reviewItems: ReviewItem[];
  reviewActiveId?: string;
  /** Set after the user has opened a review item, until its tab has the focus. */
  reviewAwaitsFocus: boolean;
  /** Whether the review pane covers the page, because there is no room beside it. */
  reviewFloats: boolean;
}

const maxReviewItems = 8;
let lastSeq = 0;

/** Removes the oldest item if there are too many. The visible item stays if it has unsaved work. */
function withinLimit(items: ReviewItem[], activeId?: string): ReviewItem[] {
  if (items.length <= maxReviewItems) return items;
  const dropped = items.find(({ id }) => id !== activeId || !hasReviewCloseGuard(id));
  return items.filter((item) => item !== dropped);
}

/** Returns the actions of the review pane. An item with unsaved work closes only if the user agrees. */
export function reviewActions(
  set: (change: Partial<ReviewState>) => void,
  get: () => ReviewState & ShellLayoutPrefs,
  setAndStore: (change: Partial<ShellLayoutPrefs>) => void,
) {
  const mayLeaveActive = () => {
    const { reviewActiveId } = get();
    return !reviewActiveId || canCloseReviewItems([reviewActiveId]);
  };
  const setReviewOpen = (open: boolean) => {
    if (!open && get().reviewOpen && !mayLeaveActive()) return;
    setAndStore({ reviewOpen: open });
  };

  return {
    setReviewWidth: (width: number) =>
      setAndStore({ reviewWidth: clampWidth(width, reviewPaneWidth) }),
    setReviewOpen,
    setReviewFloats: (reviewFloats: boolean) => set({ reviewFloats }),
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
