/*
 * Checks which broadcast the console records into, given the listed broadcasts, the state of the
 * session and what was asked for. A table covers the choices that lead to a target, and a separate
 * test covers the refusal.
 */
import { expect, test } from 'vitest';
import type { ConferenceBroadcastRecord } from '#records/conferences/broadcast.ts';
import type { ConferenceSessionRecord } from '#records/conferences/session.ts';
import { chooseBroadcastTarget } from './chooseBroadcastTarget.ts';

const conference = { conference_id: 1, slug: 'days', name: 'Days' };

/**
 * Leaves out `resumable`, as a service does that marks none. `sequence` merely repeats the id, so
 * it differs from the position that the tests expect.
 */
const broadcast = (
  id: number,
  about: Partial<ConferenceBroadcastRecord> = {},
): ConferenceBroadcastRecord => ({
  broadcast_id: id,
  session_id: 2,
  sequence: id,
  started_at: '2026-03-05T09:00:00.000Z',
  current: false,
  live: false,
  has_minutes: false,
  ...about,
});

const over = { ended_at: '2026-03-05T10:00:00.000Z' };
const running = { current: true, live: true };

// Each row holds a name, changes to the choice, changes to the session, and the expected part of
// the target. The expected sequence counts listed broadcasts: broadcast 7 alone makes the next one
// number 2, and an empty list makes it 1.
test.each([
  ['the first one', {}, {}, { broadcast_id: undefined, new_broadcast: undefined }],
  [
    'the next one after one that is over',
    { broadcasts: [broadcast(7, { ...over, resumable: true })] },
    {},
    { broadcast_id: undefined, new_broadcast: true, broadcast_sequence: 2 },
  ],
  [
    'the next one after minutes without a broadcast',
    {},
    { has_minutes: true },
    { new_broadcast: true, broadcast_sequence: 1 },
  ],
  [
    'the one that goes on, though another was asked for',
    {
      newBroadcastRequested: true,
      broadcasts: [broadcast(5, over), broadcast(6, { resumable: true }), broadcast(6)],
    },
    {},
    { broadcast_id: 6, new_broadcast: undefined, broadcast_sequence: 2 },
  ],
  [
    'a live one of a service that marks none',
    { broadcasts: [broadcast(6, running)] },
    {},
    { broadcast_id: 6 },
  ],
  [
    'one that this device has begun',
    { unfinished: true, broadcasts: [broadcast(6, { current: true })] },
    {},
    { broadcast_id: 6 },
  ],
  [
    'a new one, where the service says that the running one cannot go on',
    { broadcasts: [broadcast(6, { ...running, resumable: false })] },
    { live: true },
    { broadcast_id: undefined, new_broadcast: true, broadcast_sequence: 2 },
  ],
  [
    'the running session whose broadcast is not listed',
    { resumeRequested: true },
    { live: true },
    { broadcast_id: undefined, new_broadcast: undefined },
  ],
])('chooses %s', (_, choice, about, expected) => {
  // The count of 9 disagrees with every list in the table; a result of 10 would show that it had
  // been used.
  const session = { session_id: 2, title: 'Opening', broadcast_count: 9, ...about };
  const chosen = chooseBroadcastTarget({
    conference,
    session: session as ConferenceSessionRecord,
    broadcasts: [],
    resumeRequested: false,
    newBroadcastRequested: false,
    unfinished: false,
    ...choice,
  });
  // Fields that a row doesn't name aren't compared, but an expected `undefined` has to be met.
  expect(chosen).toMatchObject({ target: { session_id: 2, ...expected } });
});

test('refuses to go on with what is over', () => {
  const chosen = chooseBroadcastTarget({
    conference,
    session: { session_id: 2, has_minutes: true } as ConferenceSessionRecord,
    broadcasts: [broadcast(6, over)],
    resumeRequested: true,
    newBroadcastRequested: false,
    unfinished: false,
  });
  // Compares the whole result, so a target beside the refusal would fail.
  expect(chosen).toEqual({ refusal: 'conference.record.recoveryUnavailable' });
});
