/*
 * Checks that file names carry the local time of the recording's beginning and sort in the order
 * of recording.
 */
import { expect, test } from 'vitest';
import { recordingFileName } from './recordingFileName.ts';

test("uses the local time of the place where the recording began, unless this device doesn't know its time zone", () => {
  const time = new Date('2026-03-14T18:05:07Z');
  expect(recordingFileName(time, { timeZone: 'Asia/Tokyo' })).toMatch(/-20260315-030507$/);
  expect(recordingFileName(time, { timeZone: 'Etc/Nowhere' })).toBe(recordingFileName(time));
});

test('a recording that continues after the clocks were set back is sorted behind its beginning', () => {
  // The beginning is 02:50 at two hours ahead of UTC. The later file keeps that offset and gets
  // 03:10:30, though clocks then show 02:10:30, which would sort first.
  const identity = { occurredAt: '2026-10-25T00:50:00Z', timeZone: 'Europe/Paris' };
  const names = [identity.occurredAt, '2026-10-25T01:10:30Z'].map((time) =>
    recordingFileName(new Date(time), identity),
  );
  expect(names).toEqual([
    expect.stringMatching(/-20261025-025000$/),
    expect.stringMatching(/-20261025-031030$/),
  ]);
});
