import { pickTextTranslation } from '#records/liveSummary/translations.ts';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import type { TranscriptFrameLine } from '#hosts/desktop/transcriptFrame.ts';
import { speakerOfLine } from '#features/live/transcript/speakerKeys.ts';

/** Lines with the same key have the same colour. Empty for a line without a speaker. */
export const speakerToneKeyOf = (segment: LiveTranscriptSegment): string =>
  segment.speaker_key || speakerOfLine(segment);

/** A line as the floating transcript shows it: translated when there is a language. */
export const toTranscriptFrameLine = (
  segment: LiveTranscriptSegment,
  language: string,
): TranscriptFrameLine => ({
  id: segment.id,
  ...(language
    ? {
        text: pickTextTranslation(segment.translations, language)?.trim() ?? '',
        originalText: segment.text,
      }
    : { text: segment.text }),
  translations: segment.translations,
  speaker: speakerOfLine(segment),
  speakerToneKey: speakerToneKeyOf(segment),
  speaker_key: segment.speaker_key || segment.speaker_id,
  speaker_id: segment.speaker_id,
  speaker_scope_id: segment.speaker_scope_id,
  source_speaker_id: segment.source_speaker_id,
  speaker_subject: segment.speaker_subject,
  partial: segment.partial,
  start_ms: segment.start_ms,
  segment_id: segment.segment_id,
});
