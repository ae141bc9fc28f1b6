/*
 * Checks how sessions are sorted into phases, and what is derived from those phases: the session
 * to open, the status of a venue, and whether enough sessions are loaded. These tests pass `noon`
 * as the current time, so their results don't depend on the clock. Grouping by day takes no
 * current time, but depends on the device's time zone.
 */
import { expect, test } from 'vitest';
import {
  classifyConferenceSchedule,
  conferenceSessionPhase,
  groupConferenceSessionsByDay,
  reachesPresent,
  type ScheduledSession,
} from './schedule.ts';
import { conferenceVenueStatus } from './venueStatus.ts';

const session = (starts_at: string, other: Partial<ScheduledSession> = {}): ScheduledSession => ({
  status: 'scheduled',
  live: false,
  has_minutes: false,
  broadcast_count: 0,
  starts_at,
  ...other,
});
const noon = Date.parse('2026-05-04T12:00:00Z');

// The two cases with a broadcast that isn't live differ only in their start. At 11:55 the start
// has passed, so the broadcast ends the session; at 13:00 it was a rehearsal, and the session is
// still upcoming.
test.each([
  ['begins later', session('2026-05-04T12:05:00Z'), 'upcoming'],
  ['begins late', session('2026-05-04T11:55:00Z', { ends_at: '2026-05-04T12:30:00Z' }), 'upcoming'],
  ['never began', session('2026-05-04T10:00:00Z', { ends_at: '2026-05-04T11:00:00Z' }), 'ended'],
  ['is broadcast', session('2026-05-03T10:00:00Z', { live: true, broadcast_count: 1 }), 'live'],
  ['was broadcast', session('2026-05-04T11:55:00Z', { broadcast_count: 1 }), 'ended'],
  ['was rehearsed', session('2026-05-04T13:00:00Z', { broadcast_count: 1 }), 'upcoming'],
  ['was cancelled', session('2026-05-04T13:00:00Z', { status: 'cancelled' }), 'ended'],
])('finds the phase of a session that %s', (_, scheduled, phase) => {
  expect(conferenceSessionPhase(scheduled, noon)).toBe(phase);
});

test('chooses the live session, then the next one, then the last one', () => {
  // `has_minutes` makes these two sessions count as ended, whatever their planned end is.
  const early = session('2026-05-04T08:00:00Z', { has_minutes: true });
  const late = session('2026-05-04T09:00:00Z', { has_minutes: true });
  const soon = session('2026-05-04T13:00:00Z');
  const later = session('2026-05-04T15:00:00Z');
  const live = session('2026-05-04T11:00:00Z', { live: true });
  expect(classifyConferenceSchedule([later, soon, live], noon)).toEqual({
    kind: 'live',
    session: live,
  });
  // `later` stands before `soon` in the list, so taking the first upcoming session without sorting
  // by start would fail here.
  expect(conferenceVenueStatus([early, later, soon], noon)).toEqual({
    kind: 'next',
    session: soon,
  });
  // With nothing live or upcoming, the venue status names the session that started last, and tells
  // this apart from a venue without sessions.
  expect(conferenceVenueStatus([early, late], noon)).toEqual({ kind: 'ended', session: late });
  expect(conferenceVenueStatus([], noon)).toEqual({ kind: 'empty', session: null });
});

test.each([
  ['is over', '2026-05-03', [], true],
  [
    'takes place, and some sessions are to come',
    '2026-05-04',
    [session('2026-05-04T13:00:00Z')],
    true,
  ],
  ['takes place, and all sessions are over', '2026-05-04', [], false],
])(
  'decides whether enough sessions are loaded of a conference that %s',
  (_, day, further, isEnough) => {
    const over = session('2026-05-03T08:00:00Z', { has_minutes: true });
    // `ends_on` is the midnight that begins the last day, and that whole day still counts. With
    // 2026-05-04 the conference lasts until 2026-05-05T00:00Z, so it is running at noon; with
    // 2026-05-03 it ended twelve hours before.
    const dates = { starts_on: '2026-05-02T00:00:00Z', ends_on: `${day}T00:00:00Z` };
    expect(reachesPresent(dates, [over, ...further], noon)).toBe(isEnough);
  },
);

test("groups sessions by day in the device's time zone", () => {
  // Times without an offset are read as local time, so the expected days are the same in whichever
  // time zone the test runs. The list is unsorted to show that sessions are also ordered within a
  // day.
  const sessions = ['2026-05-04T23:00', '2026-05-05T00:30', '2026-05-04T00:00'].map((time) =>
    new Date(time).toISOString(),
  );
  const days = groupConferenceSessionsByDay(sessions.map((start) => session(start)));
  expect(
    days.map(({ key, sessions: ofDay }) => [key, ofDay.map(({ starts_at }) => starts_at)]),
  ).toEqual([
    ['2026-05-04', [sessions[2], sessions[0]]],
    ['2026-05-05', [sessions[1]]],
  ]);
});
