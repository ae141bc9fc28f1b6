import { t } from '#i18n/texts.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

/** Returns the speaker's name as the user reads it. Empty if the line has no speaker. */
export const speakerOfLine = ({ speaker, speaker_id }: LiveTranscriptSegment): string =>
  speakerLabel(speaker) || (speaker_id ? t('speakerReview.unknown') : '');

/** Returns the name that decides the speaker's colour, here and in the saved recording. */
export const toneNameOf = (line: LiveTranscriptSegment): string =>
  speakerLabel(line.speaker) || line.speaker_key || speakerOfLine(line);

/** Returns the key by which speakers are counted, or undefined if the speaker is unknown. */
export function countedKey({
  speaker,
  speaker_subject,
}: LiveTranscriptSegment): string | undefined {
  if (speaker?.trim()) return speaker.trim();
  const isKnown = speaker_subject && speaker_subject !== 'unspecified';
  return isKnown ? `subject:${speaker_subject}` : undefined;
}
