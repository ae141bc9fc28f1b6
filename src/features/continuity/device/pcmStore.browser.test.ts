/*
 * Checks the frame store against the browser's real IndexedDB: reading order, pruning, the upgrade
 * of an older database and retries. Most tests write frames, prune or read them, and compare the
 * sequences that are left. They share one database and the recording id `one`, so its frames are
 * deleted before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { RecordingAudioCursorSchema } from '#schema/vorlane/recording/v1/audio_pb.ts';
import { type NewPcmFrame, withContinuityDatabase } from './continuityDatabase.ts';
import { putPcmFrames, readAllPcmFrames, readPcmFrames } from './pcmStore.ts';
import { prunePcmFrames } from './pruneFrames.ts';

const audio = new Uint8Array(2);
/**
 * `place` counts within the segment and goes into the cursor and the key, while `sequence` counts
 * over the whole recording: `frame('b', 1, 11)` is first in `b` but eleventh overall.
 */
const frame = (segmentId: string, place: number, sequence = place, mediaEndMs = place * 200) => {
  const cursor = { segmentId, sequence: String(place), mediaEndMs: String(mediaEndMs) };
  const input = { cursor };
  const key = `one:${segmentId}:${place}`;
  const rest = { recordingId: 'one', audio, input, recordingStartMs: 0 };
  return { key, sequence: String(sequence), ...rest } satisfies NewPcmFrame;
};
const sequences = (frames: { sequence: string }[]) => frames.map(({ sequence }) => sequence);

beforeEach(() => prunePcmFrames('one'));

test('reads frames in the order of their numbers, not in alphabetical order', async () => {
  await putPcmFrames([frame('a', 10), frame('a', 9), frame('b', 1, 11)]);
  expect(sequences(await readPcmFrames('one'))).toEqual(['9', '10', '11']);
  expect(sequences(await readPcmFrames('one', { afterSequence: 9n, limit: 1 }))).toEqual(['10']);
  const last = await readPcmFrames('one', { backwards: true, limit: 1, segmentId: 'a' });
  expect(sequences(last)).toEqual(['10']);
});

test('deletes only frames that the service has stored', async () => {
  const before = [frame('a', 1, 1, 9800), frame('a', 2, 2, 12_200)];
  const after = [frame('b', 9, 3, 11_000), frame('b', 10, 12, 12_000), frame('b', 11, 13, 12_200)];
  await putPcmFrames([...before, ...after]);
  const durable = create(RecordingAudioCursorSchema, {
    segmentId: 'b',
    sequence: 10n,
    mediaEndMs: 12_000n,
  });
  // Looks only at segment `b`, where places 9 and 10 are covered. Frame 1 stays, although it ends
  // before 12,000 ms.
  await prunePcmFrames('one', durable, true);
  expect(sequences(await readPcmFrames('one'))).toEqual(['1', '2', '13']);
  // Other segments are now compared by time: frame 1 ends at 9800 ms and goes, frame 2 ends at
  // 12,200 ms and stays.
  await prunePcmFrames('one', durable);
  expect(sequences(await readPcmFrames('one'))).toEqual(['2', '13']);
});

test('deletes all frames of a long recording', async () => {
  // Needs three batches, of 128, 128 and 44 frames. The first batch that isn't full ends the loop.
  await putPcmFrames(Array.from({ length: 300 }, (_, index) => frame('a', index + 1)));
  await prunePcmFrames('one');
  expect(await readAllPcmFrames('one')).toEqual([]);
});

test('finds frames that an older version has stored', async () => {
  const name = 'vorlane-recording-continuity';
  await new Promise((resolve) => (indexedDB.deleteDatabase(name).onsuccess = resolve));
  await new Promise<void>((resolve) => {
    const opening = indexedDB.open(name, 2);
    opening.onupgradeneeded = () => {
      const store = opening.result.createObjectStore('audio', { keyPath: 'key' });
      store.createIndex('recordingId', 'recordingId');
      // The key `one:a:10` sorts before `one:a:9`, so the primary key can't give the expected
      // order.
      store.put(frame('a', 10));
      store.put(frame('a', 9));
    };
    opening.onsuccess = () => {
      // A connection left open would block the upgrade to a newer version.
      opening.result.close();
      resolve();
    };
  });
  expect(sequences(await readPcmFrames('one', { segmentId: 'a' }))).toEqual(['9', '10']);
});

test('tries again after the browser has dropped the connection, but not if the disk is full', async () => {
  const attempt = async (name: string, message: string) => {
    let attempts = 0;
    const work = withContinuityDatabase(async () => {
      attempts += 1;
      if (attempts < 3) throw new DOMException(message, name);
    });
    // The disk error is rethrown here; only the number of attempts matters.
    await work.catch(() => {});
    return attempts;
  };
  expect(await attempt('UnknownError', 'The transaction was suspended')).toBe(3);
  expect(await attempt('QuotaExceededError', 'The transaction is too large')).toBe(1);
});
