/*
 * Checks the polling interval for a table of session states. Times are built as minutes from a
 * fixed `now`, which is also passed to the function, so the real clock has no influence.
 * `pollingPace` runs unreplaced, so the expected values depend on its steps too.
 */
import { expect, test } from 'vitest';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { detailPollingInterval } from './pagePhase.ts';

type Part = Partial<ConferenceSessionDetailRecord['broadcast'] & object>;

const minute = 60_000;
const now = Date.parse('2026-12-25T12:05:00.000Z');
const after = (minutes: number) => new Date(now + minutes * minute).toISOString();

/**
 * By default the session runs from 11:30 to 12:00, so it ends five minutes before `now`, at the
 * same moment as `ended`.
 */
const detailOf = (
  has_minutes: boolean,
  broadcast?: Part,
  { warnings = [] as string[], startsIn = -35 } = {},
) =>
  ({
    session: { has_minutes, starts_at: after(startsIn), ends_at: after(startsIn + 30) },
    broadcast: broadcast ?? null,
    warnings,
  }) as unknown as ConferenceSessionDetailRecord;

const pending = { warnings: ['VORLANE_INCLUDE_NOT_READY'] };
const ended = { current: true, ended_at: after(-5) };
/**
 * With three parts in total, 1 ready part leaves the phase at `processing` (1 < 3), while 3 ready
 * parts make it `complete`.
 */
const video = (status: string, ready_part_count: number) =>
  ({ ...ended, replay: { video: { status, ready_part_count, part_count: 3 } } }) as Part;

// A `startsIn` of -9999 puts the schedule far in the past. In the half-hour row the time since the
// end is therefore the smaller distance, and the listed entry doesn't stretch the interval to ten
// minutes, because `processing` ignores it.
test.each([
  [
    'that may begin an hour early',
    detailOf(false, undefined, { startsIn: 60 }),
    { listed: { live: false } },
    3000,
  ],
  ['that begins in three hours', detailOf(false, undefined, { startsIn: 180 }), {}, minute],
  [
    'that the programme lists as live three hours early',
    detailOf(false, undefined, { startsIn: 180 }),
    { listed: { live: true } },
    3000,
  ],
  [
    'that begins in three hours and is in the programme',
    detailOf(false, undefined, { startsIn: 180 }),
    { listed: { live: false } },
    10 * minute,
  ],
  ['that was never broadcast', detailOf(false, undefined, { startsIn: -9999 }), {}, minute],
  ['that is live', detailOf(false, { current: true, live: true }), {}, 10_000],
  ['whose minutes are being written', detailOf(true, ended, pending), {}, 3000],
  ['whose minutes take too long', detailOf(true, ended, pending), { timedOut: true }, 10_000],
  ['whose video is incomplete', detailOf(true, video('partial', 1)), {}, 10_000],
  [
    'whose video is still incomplete after half an hour',
    detailOf(true, { ...video('partial', 1), ended_at: after(-30) }, { startsIn: -9999 }),
    { listed: { live: false } },
    minute,
  ],
  ['that is complete', detailOf(true, video('partial', 3), { startsIn: -9999 }), {}, minute],
  [
    'that is complete and in the programme',
    detailOf(true, video('partial', 3), { startsIn: -9999 }),
    { listed: { live: false } },
    10 * minute,
  ],
  ['that has not been loaded yet', undefined, {}, undefined],
])('chooses the polling interval for a session %s', (_, detail, state, interval) => {
  // `state` is spread last, so that a row can override `timedOut`.
  const shown = { detail, timedOut: false, ...state };
  expect(detailPollingInterval(shown, now)).toBe(interval);
});
