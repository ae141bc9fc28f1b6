import type { VoiceprintOccurrence } from '#features/personal/suggestions/suggestion.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';

const withoutBreaks = (text: string): string => text.trim().replace(/\s+/g, ' ');

/**
 * Returns where the voice sample of a suggestion begins in the recording, or undefined if the transcript doesn't
 * contain the sample.
 */
export function voiceprintSampleStartMs(
  { moment_id, speaker_id, sample_text = '' }: VoiceprintOccurrence,
  momentId: number,
  segments: readonly EditableTranscriptSegment[],
): number | undefined {
  const sample = withoutBreaks(sample_text);
  if (moment_id !== momentId || !sample) return undefined;
  return segments.find(
    (segment) => segment.speaker_id === speaker_id && withoutBreaks(segment.text) === sample,
  )?.start_ms;
}
