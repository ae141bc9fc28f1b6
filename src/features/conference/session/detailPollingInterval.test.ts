/*
 * Checks how many milliseconds pass until a session is loaded again, for sessions at different
 * stages. The helpers build partial records around a fixed `now`, so the results don't depend on
 * the real clock.
 */
import { expect, test } from 'vitest';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { detailPollingInterval } from './detailPollingInterval.ts';

type Part = Partial<ConferenceSessionDetailRecord['broadcast'] & object>;

const minute = 60_000;
const now = Date.parse('2026-12-25T12:05:00.000Z');
/**
 * Negative minutes lie in the past: `after(-5)` is 12:00 and `after(60)` is 13:05.
 */
const after = (minutes: number) => new Date(now + minutes * minute).toISOString();

/**
 * By default the talk is planned from 11:30 to 12:00, so its planned end is the moment at which
 * the `ended` broadcast stopped.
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
 * Of three parts, `video('partial', 1)` lacks two, while `video('partial', 3)` has them all in
 * spite of its status.
 */
const video = (status: string, ready_part_count: number) =>
  ({ ...ended, replay: { video: { status, ready_part_count, part_count: 3 } } }) as Part;

test.each([
  ['that may begin an hour early', detailOf(false, undefined, { startsIn: 60 }), 3000],
  ['that begins in three hours', detailOf(false, undefined, { startsIn: 180 }), minute],
  ['that was never broadcast', detailOf(false, undefined, { startsIn: -9999 }), minute],
  ['that is live', detailOf(false, { current: true, live: true }), 10_000],
  ['whose minutes are being written', detailOf(true, ended, pending), 3000],
  ['whose video is incomplete', detailOf(true, video('partial', 1)), 10_000],
  ['that may be broadcast again', detailOf(true, video('partial', 3)), 10_000],
  [
    'whose video is still incomplete after half an hour',
    detailOf(true, { ...video('partial', 1), ended_at: after(-30) }, { startsIn: -9999 }),
    minute,
  ],
  [
    'that ended just now, long after its planned end',
    detailOf(true, ended, { ...pending, startsIn: -9999 }),
    3000,
  ],
  ["that couldn't be loaded", undefined, minute],
])('chooses the polling interval for a session %s', (_, detail, interval) => {
  expect(detailPollingInterval(detail, false, now)).toBe(interval);
});

test('loads a session less often when its minutes take too long', () => {
  // The same details give 3000 in the table above, where the second argument is false.
  expect(detailPollingInterval(detailOf(true, ended, pending), true, now)).toBe(10_000);
});
