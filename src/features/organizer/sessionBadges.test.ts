/*
 * Checks the badges of a published session that should have started a minute ago and isn't live.
 */
import { expect, test } from 'vitest';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { sessionBadges } from './sessionBadges.ts';

test('shows a session as ended only after its talk, not after a rehearsal', () => {
  const session = {
    status: 'scheduled',
    published: true,
    live: false,
    starts_at: new Date(Date.now() - 60_000).toISOString(),
    broadcast_count: 1,
  } as ConferenceSessionRecord;
  expect(sessionBadges({ ...session, has_minutes: false })).toEqual(['published']);
  // The minutes add a badge where the one broadcast alone added none.
  expect(sessionBadges({ ...session, has_minutes: true })).toEqual(['published', 'minutes']);
});
