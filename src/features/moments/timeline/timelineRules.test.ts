/*
 * Checks the rules behind the timeline with plain values: grouping, search, inserting a linked
 * moment, status, list width and the folding of the list. The folding tests pass a list state from
 * one function to the next, starting from `unfolded`, and compare what comes back.
 */
import { expect, test } from 'vitest';
import type { Moment } from '#models/moments/moment.ts';
import { groupMomentsByDay } from './groupMomentsByDay.ts';
import {
  type ListState,
  adaptToAssistant,
  openFromRail,
  type PageSpace,
  adaptToSpace,
  fitList,
  togglePin,
} from './listState.ts';
import { clampTimelineListWidth } from './listWidth.ts';
import { timelineStatus } from './row/timelineStatus.ts';
import { searchMoments, withOpenedMoment } from './timelineView.ts';

const moment = (id: number, occurred_at: string, more: Partial<Moment> = {}) =>
  ({ id, title: `Moment ${id}`, type: 'note', status: 'done', occurred_at, ...more }) as Moment;
/**
 * Builds the time in the local zone, with month 0 as January, so the expected local days don't
 * depend on the zone in which the tests run.
 */
const at = (day: number, hour: number, minute = 0) =>
  new Date(2026, 0, day, hour, minute).toISOString();
const ids = (moments: Moment[]) => moments.map(({ id }) => id);

test('groups moments by local day and keeps their order', () => {
  // Moment 3 has no `occurred_at`, so its `created_at` on 7 January places it. Moment 4 comes
  // after the moments of the 7th but still joins the group of the 8th, which moment 1 opened.
  const moments = [
    moment(1, at(8, 0, 10)),
    moment(2, at(7, 23, 30)),
    moment(3, undefined as never, { created_at: at(7, 12) }),
    moment(4, at(8, 9)),
  ];
  const days = groupMomentsByDay(moments).map(({ key, moments: those }) => [key, ids(those)]);
  expect(days).toEqual([
    ['2026-0-8', [1, 4]],
    ['2026-0-7', [2, 3]],
  ]);
});

test('searches summaries and their titles, ignoring case', () => {
  const moments = [
    moment(1, at(3, 9), { title: 'Recording · 09:05' }),
    moment(2, at(2, 9), { summary: 'We set the BUDGET.' }),
    moment(3, at(1, 9)),
  ];
  // Moment 1 matches through its summary title and moment 2 through its summary. With two words,
  // in another order and with a double space, only moment 1 is left.
  expect(ids(searchMoments(moments, { 1: 'Budget of the year' }, ' budget '))).toEqual([1, 2]);
  expect(ids(searchMoments(moments, { 1: 'Budget of the year' }, 'year  budget'))).toEqual([1]);
  expect(ids(searchMoments(moments, {}, ' '))).toEqual([1, 2, 3]);
});

test('adds a moment that was opened by a link to the list, sorted by time', () => {
  const moments = [moment(1, at(3, 9)), moment(2, at(1, 9))];
  // Moment 3 goes before the first older one, at index 1. Moment 4 is older than both, so no such
  // index is found and it goes to the end.
  expect(ids(withOpenedMoment(moments, moment(3, at(2, 9))))).toEqual([1, 3, 2]);
  expect(ids(withOpenedMoment(moments, moment(4, at(1, 8))))).toEqual([1, 2, 4]);
  expect(withOpenedMoment(moments, moments[1])).toBe(moments);
});

test('treats a job without progress as processing', () => {
  // The key alone marks a job, even with the value `undefined`, and outranks the stored status
  // `failed`.
  expect(timelineStatus(moment(1, at(1, 1), { status: 'failed' }), { 1: undefined })).toBe(
    'processing',
  );
});

// A preferred width of 900 is cut to 560, 440 and 380 as the page shrinks, while a preferred 250
// is raised to 300.
test.each([
  [1200, 900, 560],
  [1000, 900, 440],
  [800, 900, 380],
  [1200, 250, 300],
  [0, undefined, 380],
])(
  'on a page of %i pixels, a list with the preferred width %i gets %i',
  (page, preferred, width) => {
    expect(clampTimelineListWidth(page, preferred)).toBe(width);
  },
);

const unfolded: ListState = {
  collapsed: false,
  drawerOpen: false,
  pinned: false,
  assistantOpen: false,
  collapsedBefore: false,
};
const pageSpace = (
  pageWidth: number,
  window: PageSpace['window'],
  selectedId?: number,
): PageSpace => ({
  pageWidth,
  window,
  wide: true,
  selectedId,
});

test('collapses the list while the assistant is open, and then opens it as a drawer if space is short', () => {
  const small = pageSpace(940, 'middle', 1);
  const folded = adaptToAssistant(unfolded, true);
  expect(folded).toMatchObject({ collapsed: true, drawerOpen: false });
  // On 940 pixels the list opens as a drawer and stays `collapsed`; on 1300 it unfolds in place.
  const open = openFromRail(folded, fitList(folded, small).needsDrawer);
  expect(open).toMatchObject({ collapsed: true, drawerOpen: true });
  expect(adaptToAssistant(open, false)).toMatchObject({ collapsed: false, drawerOpen: false });
  const large = pageSpace(1300, 'broad', 1);
  expect(openFromRail(folded, fitList(folded, large).needsDrawer).collapsed).toBe(false);
});

test('shows only the moment if the page is too narrow for the list', () => {
  const tight = pageSpace(580, 'broad', 1);
  expect(fitList(unfolded, tight)).toMatchObject({ isTight: true, needsDrawer: true });
  expect(fitList(unfolded, pageSpace(580, 'broad')).isTight).toBe(false);
  expect(fitList(unfolded, pageSpace(1020, 'broad', 1)).isTight).toBe(false);
});

test('keeps a pinned list open', () => {
  const withMoment = pageSpace(940, 'middle', 1);
  const pinned = togglePin({ ...unfolded, collapsed: true, drawerOpen: true }, withMoment);
  expect(pinned).toMatchObject({ pinned: true, collapsed: false, drawerOpen: false });
  expect(adaptToAssistant(pinned, true)).toMatchObject({ collapsed: false });
  // Unpinning brings back the drawer only while a moment is open; without one the list stays
  // unfolded.
  expect(togglePin(pinned, withMoment)).toMatchObject({ collapsed: true, drawerOpen: true });
  const withoutMoment = togglePin(pinned, pageSpace(940, 'middle'));
  expect(withoutMoment).toMatchObject({ collapsed: false, drawerOpen: false });
});

test('collapses the list for each new moment on a small page, and replaces the drawer when no moment is open', () => {
  const beside = { ...unfolded, assistantOpen: true };
  const before = pageSpace(940, 'middle', 1);
  // A change of width from 940 to 950 leaves the list alone; a change from moment 1 to 2 collapses
  // it.
  expect(adaptToSpace(beside, before, pageSpace(950, 'middle', 1)).collapsed).toBe(false);
  expect(adaptToSpace(beside, before, pageSpace(940, 'middle', 2)).collapsed).toBe(true);
  const drawer = { ...unfolded, collapsed: true, drawerOpen: true };
  expect(adaptToSpace(drawer, before, pageSpace(940, 'middle'))).toMatchObject({
    collapsed: false,
    drawerOpen: false,
  });
});
