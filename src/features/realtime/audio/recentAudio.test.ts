/*
 * Checks which frames stay in the ring buffer, and which ones are sent again after a lost
 * connection or in a new session. Frames are compared by their sequence numbers.
 */
import { expect, test } from 'vitest';
import {
  framesFromResendPoint,
  pcmBytesForSeconds,
  pcmTailFrames,
  realtimeFramesForNewSession,
  realtimeRecordingFrameStartMs,
} from '#features/continuity/pcm.ts';
import { PcmFrameRingBuffer } from './ringBuffer.ts';
import { framesFrom, numbersOf } from './testFrames.ts';

function bufferOf(maximumBytes: number, ...frames: ReturnType<typeof framesFrom>) {
  const buffer = new PcmFrameRingBuffer(maximumBytes);
  const dropped = frames.flatMap((frame) => buffer.append(frame));
  return { buffer, dropped: numbersOf(dropped), kept: () => numbersOf(buffer.snapshot()) };
}

test('keeps the newest audio up to the limit, and always the last frame', () => {
  const small = bufferOf(1000, ...framesFrom(1, 4, 400));
  // Two frames of 400 bytes fit into 1000 bytes, but a third would make 1200.
  expect([small.kept(), small.dropped, small.buffer.byteCount]).toEqual([[3, 4], [1, 2], 800]);
  expect(bufferOf(1000, ...framesFrom(1, 1, 5000)).kept()).toEqual([1]);
});

test.each([
  [10, 5, []],
  [20, 20, [1, 2, 3, 4, 5, 6, 7, 8, 9, 10]],
])(
  'of %i frames, deletes those up to number %i except for the last two seconds',
  (count, through, gone) => {
    // Two seconds hold 10 frames. Of 20 acknowledged frames, the last 10 therefore stay, and of 10
    // frames none is deleted.
    const { buffer, kept } = bufferOf(1e9, ...framesFrom(1, count));
    const forgotten = buffer.acknowledgeThrough(BigInt(through), pcmBytesForSeconds(16_000, 2));
    expect(numbersOf(forgotten)).toEqual(gone);
    expect(kept()[0]).toBe(gone.length + 1);
  },
);

test('sends the lost frames again on a new socket, and half a second before them', () => {
  const frames = framesFrom(1, 9);
  // Frame 6 is the last one before the loss. Half a second is 2.5 frames, rounded up to 3, so
  // sending begins with frame 4.
  expect(numbersOf(framesFromResendPoint(frames, 6n, 16_000, 500))).toEqual([4, 5, 6, 7, 8, 9]);
  expect(numbersOf(framesFromResendPoint(frames, 9n, 16_000, 200))).toEqual([9]);
  expect(numbersOf(pcmTailFrames(frames, 16_000, 0))).toEqual([]);
});

test('begins a new session with the frame that the service expects, or else after the last delivered one', () => {
  const frames = framesFrom(1, 5);
  expect(numbersOf(realtimeFramesForNewSession(frames, 3n))).toEqual([4, 5]);
  // The number that the service expects wins over the delivered one, even if frame 3 is sent
  // twice.
  expect(numbersOf(realtimeFramesForNewSession(frames, 3n, 2n))).toEqual([2, 3, 4, 5]);
  expect(numbersOf(realtimeFramesForNewSession(frames, undefined))).toEqual([1, 2, 3, 4, 5]);
});

test.each([
  [1000, 100, 700],
  [100, 0, 0],
])('a frame that arrives at %i ms with a delay of %i ms starts at %i ms', (elapsed, lag, start) => {
  // 6400 bytes last 200 ms, so the start is 1000 - 100 - 200 = 700 ms. In the second case the
  // result would be -100 ms, and is raised to 0.
  expect(realtimeRecordingFrameStartMs(elapsed, lag, 6400, 16_000)).toBe(start);
});
