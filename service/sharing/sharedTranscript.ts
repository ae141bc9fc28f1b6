import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** Returns the transcript for guests, with the speakers' names but no other data about them. */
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
