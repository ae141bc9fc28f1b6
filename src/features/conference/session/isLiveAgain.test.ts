/*
 * Takes one session into its second broadcast and checks `pagePhase` and `isLiveAgain` on the same
 * two details.
 */
import { expect, test } from 'vitest';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { isLiveAgain } from './isLiveAgain.ts';
import { pagePhase } from './pagePhase.ts';

test('keeps the minutes of a session that goes live again, and reports the new broadcast', () => {
  const session = { session_id: 4, live: false, has_minutes: true, broadcast_count: 1 };
  const broadcast = { current: true, ended_at: '2026-03-05T10:00:00Z', has_minutes: true };
  const asDetail = (detail: object) =>
    ({ warnings: [], ...detail }) as unknown as ConferenceSessionDetailRecord;
  const before = asDetail({ session, broadcast });
  const again = { ...session, live: true, has_minutes: false, broadcast_count: 2 };
  // The session's `has_minutes` is now false, so the phase stays `complete` only through the
  // broadcast's own flag.
  const after = asDetail({ session: again, broadcast: { ...broadcast, current: false } });
  expect([before, after].map(pagePhase)).toEqual(['complete', 'complete']);

  const programme = (listed: object) => [listed] as Parameters<typeof isLiveAgain>[1];
  // Listed as live, but 1 > 1 is false, so this is still the shown broadcast. In the next check 2
  // > 1 holds.
  expect(isLiveAgain(before, programme({ ...session, live: true }))).toBe(false);
  expect(isLiveAgain(before, programme(again))).toBe(true);
  expect(isLiveAgain(after, programme(again))).toBe(true);
});
