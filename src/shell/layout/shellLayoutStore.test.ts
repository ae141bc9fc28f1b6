/*
 * Drives the layout store through its public actions and compares the open items, the active item
 * and the layout flags afterwards. The tests share one store, which is put back to its first state
 * before each of them. Close guards live outside that store, so a test that registers one also
 * releases it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { registerReviewCloseGuard } from './closeGuards.ts';
import { isSidebarCollapsed, openInShellReview, useShellLayoutStore } from './shellLayoutStore.ts';

const layout = useShellLayoutStore.getState;
const initial = layout();
const moment = (momentId: number) => ({ kind: 'moment' as const, momentId, title: `${momentId}` });
const open = (...momentIds: number[]) =>
  momentIds.forEach((momentId) => layout().openInReview(moment(momentId)));
const shown = () => [
  layout()
    .reviewItems.map(({ title }) => title)
    .join(),
  layout().reviewActiveId,
];

// With true, the state is replaced instead of merged, which also removes reviewActiveId, a key
// that the first state lacks.
beforeEach(() => useShellLayoutStore.setState(initial, true));

test('a ninth item replaces the oldest one, but never unsaved work', () => {
  open(1, 2, 3, 4, 5, 6, 7, 8, 9);
  expect(shown()).toEqual(['2,3,4,5,6,7,8,9', 'moment:9']);

  layout().activateReview('moment:2');
  const release = registerReviewCloseGuard('moment:2', () => false);
  // Item 2 is the oldest, but it is active and guarded, so item 3 is dropped instead. The guard
  // also refuses to give up the active place, so item 10 is added without being shown.
  open(10);
  expect(shown()).toEqual(['2,4,5,6,7,8,9,10', 'moment:2']);
  release();
});

test('an item that refuses to close stays active, and the pane stays open', () => {
  open(1);
  const release = registerReviewCloseGuard('moment:1', () => false);
  layout().setReviewOpen(false);
  layout().closeReview('moment:1');
  // The new item joins the list although the guard refuses, and only the switch to it is blocked.
  open(2);
  layout().activateReview('moment:2');
  expect(shown()).toEqual(['1,2', 'moment:1']);
  expect(layout().reviewOpen).toBe(true);
  release();
  layout().activateReview('moment:2');
  expect(shown()).toEqual(['1,2', 'moment:2']);
});

test('removing the guard of an earlier view keeps the guard of a later one', () => {
  open(1);
  const releaseFirst = registerReviewCloseGuard('moment:1', () => true);
  const releaseSecond = registerReviewCloseGuard('moment:1', () => false);
  // The second guard has replaced the first under the same id, so this release finds a different
  // guard and removes nothing.
  releaseFirst();
  layout().closeReview('moment:1');
  expect(shown()).toEqual(['1', 'moment:1']);
  releaseSecond();
});

test('opening an item again in the background updates it in place, and calls no guard', () => {
  open(1, 2);
  const guard = vi.fn(() => false);
  const release = registerReviewCloseGuard('moment:2', guard);
  const { seq } = layout().reviewItems[0]!;
  // Item 1 is not the active one, and the background flag is tested before the guard, so the guard
  // is not asked.
  layout().openInReview(moment(1), { background: true });
  expect(shown()).toEqual(['1,2', 'moment:2']);
  expect(layout().reviewItems[0]!.seq).toBeGreaterThan(seq);
  expect(guard).not.toHaveBeenCalled();
  release();
});

test('after an item is closed, activates the next one, or else the previous one, and at last closes the pane', () => {
  open(1, 2, 3);
  layout().activateReview('moment:2');
  // Closing 2 activates 3, which moves into its index. Closing 3 leaves nothing at that index, so
  // the last item, 1, is taken.
  const steps = ['moment:2', 'moment:3', 'moment:1'].map((id) => {
    layout().closeReview(id);
    return layout().reviewActiveId;
  });
  expect(steps).toEqual(['moment:3', 'moment:1', undefined]);
  expect(layout().reviewOpen).toBe(false);
});

test("a narrow screen hides the sidebar without changing the user's choice", () => {
  layout().setActive(true, true);
  expect(isSidebarCollapsed(layout())).toBe(true);
  // On a narrow frame this toggles only the overlay, and sidebarCollapsed keeps its value.
  layout().toggleSidebar();
  expect(isSidebarCollapsed(layout())).toBe(false);
  layout().setActive(true);
  expect(layout()).toMatchObject({ sidebarOverlay: false, sidebarCollapsed: false });
  layout().toggleSidebar();
  expect(isSidebarCollapsed(layout())).toBe(true);
});

test('an open pane is restored only if it has an item', () => {
  // The pane is open without items at first, and setActive is what closes it.
  layout().setReviewOpen(true);
  layout().setActive(true, true);
  expect(layout().reviewOpen).toBe(false);
  open(1);
  layout().setActive(true, true);
  expect(layout().reviewOpen).toBe(true);
});

test('switching the view of a project expands it, and makes it the last of the list', () => {
  layout().toggleProject('a');
  layout().toggleProject('b');
  // Switching the view takes "a" out of the list and appends it, so "a, b" becomes "b, a".
  layout().toggleProjectView('a');
  layout().toggleProject('c', false);
  expect(layout()).toMatchObject({ expandedProjects: ['b', 'a'], projectFileViews: ['a'] });
});

test('opens no item without the workspace frame', () => {
  expect(openInShellReview(moment(1))).toBeUndefined();
  expect(layout().reviewItems).toEqual([]);
  layout().setActive(true);
  expect(openInShellReview(moment(1))).toBe('moment:1');
});

test('the next user gets the same layout, but no open items', () => {
  open(1);
  layout().setSidebarWidth(300);
  layout().setPaletteOpen(true);
  // The reset clears the items but not reviewOpen, which belongs to the stored layout.
  resetSession();
  expect(layout()).toMatchObject({
    reviewItems: [],
    reviewActiveId: undefined,
    paletteOpen: false,
    reviewOpen: true,
    sidebarWidth: 300,
  });
});
