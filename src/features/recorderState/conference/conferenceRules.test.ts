/*
 * Checks the rules for recording a conference session as tables of cases: when a session can be
 * recorded, which number its next broadcast gets, and what prevents a start. Each case changes a
 * few fields of a base object that by itself meets no obstacle.
 */
import { expect, test } from 'vitest';
import { conferenceStartConflict } from './startConflict.ts';
import {
  buildConferenceRecordingTarget,
  isSessionRecordableNow,
} from '#models/conferences/target.ts';

const start = '2026-03-05T09:00:00Z';
const startTime = Date.parse(start);
const hours = 60 * 60 * 1000;

/**
 * Has no `ends_at`, so the limit of four hours after the start applies unless a case adds an end.
 */
const session = {
  session_id: 2,
  title: 'Opening',
  published: true,
  live: false,
  has_minutes: false,
  status: 'scheduled',
  starts_at: start,
  broadcast_count: 0,
};

// The number is the delay after the start in milliseconds. Both limits are inclusive: exactly four
// hours still passes, and one millisecond more does not.
test.each([
  ['at its start', {}, 0, true],
  ['before its start', {}, -1, false],
  ['four hours after its start, if it has no end', {}, 4 * hours, true],
  ['more than four hours after its start', {}, 4 * hours + 1, false],
  ['after its end', { ends_at: '2026-03-05T10:00:00Z' }, hours + 1, false],
  ['while it is live', { live: true }, 0, false],
  ['once it has minutes', { has_minutes: true }, 0, false],
  ['when it was cancelled', { status: 'cancelled' }, 0, false],
  ['without a readable start', { starts_at: 'soon' }, 0, false],
])('a session can be recorded %s: %o', (_, changes, delay, expected) =>
  expect(isSessionRecordableNow({ ...session, ...changes }, startTime + delay)).toBe(expected),
);

// Existing minutes count as at least one broadcast, so a count of 0 with minutes leads to 2. With
// a count of 3, they add nothing, and the next number is 4.
test.each([
  [0, true, 2],
  [3, true, 4],
  [0, false, 1],
])(
  'after %s broadcasts (has minutes: %s), the next broadcast gets number %s',
  (broadcast_count, minutes, next) => {
    const conference = { conference_id: 1, slug: 'days', name: 'Days' };
    const recorded = { ...session, broadcast_count, has_minutes: minutes };
    const target = buildConferenceRecordingTarget(conference, recorded, true);
    expect(target).toMatchObject({ new_broadcast: true, broadcast_sequence: next, session_id: 2 });
  },
);

const idle = {
  resumeRequested: false,
  newBroadcastRequested: false,
  recoverable: false,
  live: false,
  hasMinutes: false,
};

// A request for a new broadcast lifts the conflict with existing minutes, but a live session still
// blocks it unless the recording is recoverable. A requested resume needs a recoverable recording.
test.each([
  [{}, undefined],
  [{ resumeRequested: true }, 'recoveryUnavailable'],
  [{ resumeRequested: true, recoverable: true }, undefined],
  [{ live: true }, 'alreadyLive'],
  [{ hasMinutes: true }, 'alreadyHasMinutes'],
  [{ newBroadcastRequested: true, hasMinutes: true }, undefined],
  [{ newBroadcastRequested: true, live: true }, 'alreadyLive'],
  [{ newBroadcastRequested: true, live: true, recoverable: true }, undefined],
])('a start with %o has the conflict %s', (asked, conflict) =>
  expect(conferenceStartConflict({ ...idle, ...asked })).toBe(
    conflict && `conference.record.${conflict}`,
  ),
);
