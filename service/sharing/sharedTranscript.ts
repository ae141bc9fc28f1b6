import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** Returns the transcript for guests. Of the speakers, it contains only their names. */
export const sharedTranscript = (segments: TranscriptSegment[]) => ({
  segments: segments
    .filter(({ text }) => text)
    .map(({ segmentId, startMs, durationMs, speaker, text }) => ({
      segmentId,
      startMs,
      durationMs,
      speakerDisplayName: speaker?.displayName,
      text,
    })),
});
