import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { t } from '#i18n/texts.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

/** Who speaks, as the user reads it; empty when nobody can tell. */
export const speakerOfLine = ({ speaker, speaker_id }: LiveTranscriptSegment): string =>
  speakerLabel(speaker) || (speaker_id ? t('speakerReview.unknown') : '');

/** By what the lines of one person get one colour: their name, as in the recording that will be saved. */
export const toneNameOf = (line: LiveTranscriptSegment): string =>
  speakerLabel(line.speaker) || line.speaker_key || speakerOfLine(line);

/** By what the people who were heard are counted; nothing when nobody can tell who spoke. */
export function countedKey({
  speaker,
  speaker_subject,
}: LiveTranscriptSegment): string | undefined {
  if (speaker?.trim()) return speaker.trim();
  const isKnown = speaker_subject && speaker_subject !== 'unspecified';
  return isKnown ? `subject:${speaker_subject}` : undefined;
}
