/*
 * Checks which moments `locallyRecordedMomentIds` collects from the marks, the kept recordings and
 * the list of this tab. The tests use different user ids, because nothing here clears the storage
 * between them.
 */
import { expect, test, vi } from 'vitest';
import type { Copy } from './copy.ts';
import { recordings } from './copyStore.ts';
import {
  locallyRecordedMomentIds,
  markLocalRecordingOwnership,
  markUnsentRecordings,
} from './localMarks.ts';

test('remembers for each user which moments were recorded on this device', () => {
  const changed = vi.fn();
  window.addEventListener('vorlane:local-recording-ownership-changed', changed);
  markLocalRecordingOwnership(7, [3, 4, 0]);
  markLocalRecordingOwnership(7, [3]);
  markLocalRecordingOwnership(77, [5]);
  // The first call marks 3 and 4 and ignores 0, the second finds 3 already marked and stays
  // silent, and the third marks 5 for another user: two events.
  expect(changed).toHaveBeenCalledTimes(2);

  const keep = (user: number, id: string, record: object) =>
    localStorage.setItem(`vorlane:recording:${user}:${id}`, JSON.stringify(record));
  keep(7, 'a', { id: 'a', token: 'secret', momentId: 6 });
  keep(7, 'b', { id: 'b', token: '', momentId: 8 });
  // The id in the record differs from the one in its key, so 9 must not be reported.
  keep(7, 'c', { id: 'x', token: 'secret', momentId: 9 });
  localStorage.setItem('vorlane:recording:7:d', 'damaged');
  // 3 is also marked but is reported once, and the text "11" is no id.
  sessionStorage.setItem('vorlane.remote-recording-dismissed:7:local', '[3, 10, "11"]');
  expect(locallyRecordedMomentIds(7).toSorted((one, other) => one - other)).toEqual([3, 4, 6, 10]);
  expect(locallyRecordedMomentIds()).toEqual([]);
});

test('after the browser was killed, finds out from the copies which moments were recorded on this device', async () => {
  const known = { ownerId: 9, attachmentTargetConfirmed: true } as Copy;
  await recordings.add({ ...known, localId: 'live', target: { momentId: 12 } });
  // Without a moment id, this copy adds no mark.
  await recordings.add({ ...known, localId: 'offline', target: {} });
  await markUnsentRecordings(9);
  expect(locallyRecordedMomentIds(9)).toEqual([12]);
});

test('remembers only the newest hundred moments', () => {
  // These are 101 moments, marked one by one: 9, 10 and 100 to 198. The oldest mark, 9, is
  // dropped, which leaves 10 as the smallest.
  for (const momentId of [9, 10, ...Array.from({ length: 99 }, (_, index) => 100 + index)])
    markLocalRecordingOwnership(8, [momentId]);
  const remembered = locallyRecordedMomentIds(8);
  expect([remembered.length, Math.min(...remembered)]).toEqual([100, 10]);
});
