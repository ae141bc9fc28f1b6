/*
 * Drives the queue with fake writers that stall, never finish or fail, to check its limit, its
 * batches and its retries.
 */
import { expect, test } from 'vitest';
import { chunksPerRead } from '#features/microphone/native/recorderPlugin.ts';
import { RecordingAudioBacklogError } from '../errors.ts';
import { RecordingPersistenceQueue } from './persistenceQueue.ts';

const frameBytes = 6400;

test('fills up while the database stalls, and refuses the frame that does not fit', async () => {
  const written: number[][] = [];
  let finish = () => {};
  const queue = new RecordingPersistenceQueue<number>((frames) => {
    written.push(frames);
    return new Promise((resolve) => (finish = resolve));
  });
  const append = (count: number) =>
    Array.from({ length: count }, (_, frame) => queue.append(frame, frameBytes));
  const [first] = append(5);
  // Waits until the first write has begun. Otherwise the next 35 frames would join its batch.
  await expect.poll(() => written.length).toBe(1);
  const [second] = append(35);
  // Frames being written still count: 40 × 6400 = 256,000 bytes fit into the limit of 262,144, but
  // a 41st frame would make 262,400.
  expect(() => queue.append(40, frameBytes)).toThrow(RecordingAudioBacklogError);
  finish();
  await first;
  await expect.poll(() => written.length).toBe(2);
  finish();
  await second;
  expect(written.map((frames) => frames.length)).toEqual([5, 35]);
});

test('has room for all frames that a phone delivers at once', () => {
  const queue = new RecordingPersistenceQueue<number>(() => new Promise(() => {}));
  // Nothing is ever freed here, so `append` throws and fails the test if `chunksPerRead` exceeds
  // 40.
  for (let frame = 0; frame < chunksPerRead; frame += 1) void queue.append(frame, frameBytes);
});

test('writes failed frames again, together with the next one', async () => {
  const written: number[] = [];
  let isFull = true;
  const queue = new RecordingPersistenceQueue<number>(async (frames) => {
    if (isFull) throw new Error('disk full');
    written.push(...frames);
  });
  await expect(queue.append(1, frameBytes)).rejects.toThrow('disk full');
  await expect(queue.flush()).rejects.toThrow('disk full');
  isFull = false;
  // Frame 1 is still pending although its promise was rejected, so this append writes both.
  await queue.append(2, frameBytes);
  expect(written).toEqual([1, 2]);
});
