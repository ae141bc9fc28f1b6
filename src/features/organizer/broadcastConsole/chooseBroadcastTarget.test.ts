/*
 * Checks the choice between resuming a broadcast, beginning a new one and refusing. A table row
 * holds the wishes and broadcasts, the changes to a default session, and the expected id or
 * number; the shared test body fills in the defaults and compares. A separate test covers the
 * refusal, which carries no target.
 */
import { expect, test } from 'vitest';
import { conferenceBroadcastOrder } from '#models/conferences/broadcastOrder.ts';
import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { chooseBroadcastTarget } from './chooseBroadcastTarget.ts';

const conference = { conference_id: 1, slug: 'days', name: 'Days' };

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

/**
 * An `ended_at` rules out resuming before `resumable` is read, so the row that combines both
 * expects a new broadcast.
 */
const over = { ended_at: '2026-03-05T10:00:00.000Z' };
const mayGoOn = { resumable: true };
/**
 * Leaves `resumable` unset, so that `current && (live || unfinished)` decides.
 */
const running = { current: true, live: true };

interface Choice {
  broadcasts?: ConferenceBroadcastRecord[];
  resumeRequested?: boolean;
  newBroadcastRequested?: boolean;
  unfinished?: boolean;
}

/** The id of the broadcast to resume, or the number of the new broadcast. */
interface Expected {
  goesOn?: number;
  /**
   * The length of the broadcast list plus one: a list with one ended broadcast gives 2, whatever
   * its id.
   */
  begins?: number;
}

test.each<[string, Choice, Partial<ConferenceSessionRecord>, Expected]>([
  ['the first broadcast', {}, {}, {}],
  [
    'the next broadcast after the last one has ended',
    { broadcasts: [broadcast(7, { ...over, resumable: true })] },
    {},
    { begins: 2 },
  ],
  [
    'a new broadcast for a session that has minutes but no broadcast',
    {},
    { has_minutes: true },
    { begins: 1 },
  ],
  [
    'a resumable broadcast, even if a new one was requested',
    {
      newBroadcastRequested: true,
      broadcasts: [broadcast(5, over), broadcast(6, mayGoOn), broadcast(6, mayGoOn)],
    },
    {},
    { goesOn: 6 },
  ],
  [
    'a live broadcast if the service never sends `resumable`',
    { broadcasts: [broadcast(6, running)] },
    {},
    { goesOn: 6 },
  ],
  [
    'a broadcast that this device has begun',
    { unfinished: true, broadcasts: [broadcast(6, { current: true })] },
    {},
    { goesOn: 6 },
  ],
  [
    'a new broadcast if the service says that the live one is not resumable',
    { broadcasts: [broadcast(6, { ...running, resumable: false })] },
    { live: true },
    { begins: 2 },
  ],
  ['the live broadcast, even if it is not listed', { resumeRequested: true }, { live: true }, {}],
])('chooses %s', (_, { broadcasts = [], ...wish }, about, expected) => {
  // `wish` is spread last so that a row can override the defaults above it.
  const chosen = chooseBroadcastTarget({
    conference,
    session: { session_id: 2, broadcast_count: 9, ...about } as ConferenceSessionRecord,
    broadcasts: conferenceBroadcastOrder(broadcasts),
    resumeRequested: false,
    newBroadcastRequested: false,
    unfinished: false,
    ...wish,
  });
  const { broadcast_id, new_broadcast, broadcast_sequence } =
    'target' in chosen ? chosen.target : {};
  expect(broadcast_id).toBe(expected.goesOn);
  // A resumed broadcast has a sequence number too, so the number counts only together with
  // `new_broadcast`. In the rows that resume broadcast 6, this expression is undefined.
  expect(new_broadcast && broadcast_sequence).toBe(expected.begins);
});

test('refuses to resume a broadcast that has ended', () => {
  // The session isn't live and nothing is unfinished, so the choice gets past the case of an
  // unlisted live broadcast and reaches the check of `resumeRequested`.
  const chosen = chooseBroadcastTarget({
    conference,
    session: { session_id: 2, has_minutes: true } as ConferenceSessionRecord,
    broadcasts: conferenceBroadcastOrder([broadcast(6, over)]),
    resumeRequested: true,
    newBroadcastRequested: false,
    unfinished: false,
  });
  expect(chosen).toEqual({ refusal: 'conference.record.recoveryUnavailable' });
});
