/*
 * Runs `SegmentEncoders` on a live audio stream with segments of 300 ms. `record` waits, applies
 * an optional change, finishes the encoders and returns what they passed to `store`.
 */
import { expect, test } from 'vitest';
import { abortableDelay } from '#base/abortable.ts';
import type { SegmentedRecordingSegment } from '../copies/pieces.ts';
import { CaptureClock, type ManagedAudioSegment } from './captureClock.ts';
import { SegmentEncoders } from './segmentEncoders.ts';

async function record(
  length: number,
  change: (encoders: SegmentEncoders) => void = () => {},
  managed?: () => ManagedAudioSegment,
) {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const clock = new CaptureClock(Date.now());
  const segments: SegmentedRecordingSegment[] = [];
  const encoders = new SegmentEncoders({
    localId: 'local',
    stream,
    mimeType: 'audio/webm;codecs=opus',
    durationMs: 300,
    clock,
    managed,
    store: async (segment) => segments.push(segment),
  });
  clock.start();
  encoders.start();
  await abortableDelay(length);
  change(encoders);
  const finished = encoders.finish();
  // The tracks end only after `finish` settles, so the last encoder isn't cut off, and also if it
  // fails.
  await finished.finally(() => stream.getTracks().forEach((track) => track.stop()));
  return segments;
}

test('leaves no gap between two segments', async () => {
  const segments = await record(1000);
  expect(segments.length).toBeGreaterThan(2);
  expect(segments.map(({ sequence }) => sequence)).toEqual(segments.map((_, index) => index + 1));
  // The first encoder of a page starts late, so the first segment may begin after 0.
  let end = segments[0]!.startOffsetMs;
  for (const { startOffsetMs, candidateDurationMs, blob } of segments) {
    // Overlap is allowed, because the next encoder starts before the old one stops. The 1 ms
    // covers rounding: start 0.4 and length 300.4 give the end 300, but a next start of 300.8
    // becomes 301.
    expect(startOffsetMs).toBeLessThanOrEqual(end + 1);
    expect(blob.size).toBeGreaterThan(0);
    end = startOffsetMs + candidateDurationMs;
  }
  expect(end).toBeGreaterThanOrEqual(1000);
});

test('skips a segment that is stopped right after its start', async () => {
  const stutter = (encoders: SegmentEncoders) => {
    encoders.pause();
    encoders.resume();
  };
  // With `managed`, `pause` stops the encoder and `resume` starts another, which `finish` stops at
  // once. A file under 200 bytes from such a short segment is dropped without an error.
  const managed = () => ({ segmentId: 'one', mediaStartMs: 0n, mediaEndMs: 0n });
  const segments = await record(250, stutter, managed);
  expect(segments).toHaveLength(1);
});

test('fails if the encoders were stopped before the end of the recording', async () => {
  // `finish` throws the failure that `abandon` has kept.
  const early = record(100, (encoders) => encoders.abandon(new Error('no encoder')));
  await expect(early).rejects.toThrow('no encoder');
});
