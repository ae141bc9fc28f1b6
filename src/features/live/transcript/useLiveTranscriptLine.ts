import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { useLiveSpeakerMap } from '#features/summary/liveView/speakerMapContext.ts';
import { pickTextTranslation } from '#records/liveSummary/translations.ts';
import { speakerOfLine } from './speakerKeys.ts';

/** The line as it reads in a language. Without it there is nothing to show there. */
export const translationOf = (
  { translations }: LiveTranscriptSegment,
  language: string,
): string | undefined => pickTextTranslation(translations, language)?.trim() || undefined;

/** What is drawn of a line in a language, empty for as spoken, and whether the user may say who speaks. */
export function useLiveTranscriptLine(segment: LiveTranscriptSegment, language: string) {
  const { edit, runId } = useLiveSpeakerMap() ?? {};
  const toneClass = useToneClass();
  const translation = language ? translationOf(segment, language) : undefined;
  const isOfRun = !segment.speaker_scope_id || segment.speaker_scope_id === runId;
  return {
    speaker: speakerOfLine(segment),
    toneClass,
    translation,
    hidden: language !== '' && !translation,
    editable: Boolean(edit && segment.speaker_id && isOfRun && !segment.partial),
    edit,
  };
}
