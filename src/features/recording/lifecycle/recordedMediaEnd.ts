import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';

/** How much of a recording exists already, in milliseconds: the longest that this device or the service knows of. */
export function recordedMediaEndMs(
  recording?: Pick<ManagedRecordingContinuity, 'cursor' | 'segment' | 'snapshot'>,
): number {
  if (!recording) return 0;
  const { cursor, segment, snapshot } = recording;
  const ends = [
    cursor.mediaEndMs,
    segment.mediaStartMs,
    snapshot?.captureBoundary?.mediaEndMs,
    snapshot?.watermarks?.durableAudio?.mediaEndMs,
    snapshot?.watermarks?.confirmedAudio?.mediaEndMs,
  ];
  return Math.max(...ends.map((end = 0n) => Number(end)));
}
