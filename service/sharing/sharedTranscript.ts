import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** What was said and by whom, without what only the owner may know of the speakers. */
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
