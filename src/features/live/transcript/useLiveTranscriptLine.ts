import { useLiveSpeakerMap } from '#features/summary/liveView/speakerMapContext.ts';
import { pickTextTranslation } from '#models/liveSummary/translations.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerOfLine } from './speakerKeys.ts';

interface LineOptions {
  partial?: boolean;
  /** The language in which the line is shown. Empty for the original. */
  language?: string;
}

export const translationOf = (
  { translations }: LiveTranscriptSegment,
  language: string,
): string | undefined => pickTextTranslation(translations, language)?.trim() || undefined;

/** Returns how a line is shown, and whether the user may name its speaker. */
export function useLiveTranscriptLine(
  segment: LiveTranscriptSegment,
  { partial = false, language = '' }: LineOptions = {},
) {
  const { edit, runId } = useLiveSpeakerMap() ?? {};
  const toneClass = useToneClass();
  const translation = language ? translationOf(segment, language) : undefined;
  const isOfRun = !segment.speaker_scope_id || segment.speaker_scope_id === runId;
  const isFinal = !partial && !segment.partial;
  return {
    speaker: speakerOfLine(segment),
    toneClass,
    translation,
    hidden: language !== '' && !translation,
    editable: Boolean(edit && segment.speaker_id && isOfRun && isFinal),
    edit,
  };
}
