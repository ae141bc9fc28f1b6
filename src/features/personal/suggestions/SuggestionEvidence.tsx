import { EvidencePopover } from '#features/summary/evidence/EvidencePopover.tsx';
import { ReferenceEvidence } from '#features/summary/evidence/ReferenceEvidence.tsx';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';
import type { Suggestion, VoiceprintOccurrence } from './suggestion.ts';

export interface OccurrencePlace {
  /**
   * Returns the time at which a suggested voice can be heard in the recording on this page. Undefined if the voice is
   * from another recording.
   */
  resolveVoiceprintStartMs?: (occurrence: VoiceprintOccurrence) => number | undefined;
}

/** Shows a button that opens the quotes on which a suggestion is based. */
export function SuggestionEvidence({
  suggestion: { voiceprint, evidence },
  resolveVoiceprintStartMs,
}: OccurrencePlace & { suggestion: Suggestion }) {
  const { t } = useTranslation();
  if (!voiceprint) return <ReferenceEvidence evidence={evidence.filter(({ quote }) => quote)} />;

  function placeOf(occurrence: VoiceprintOccurrence): string {
    const startMs = resolveVoiceprintStartMs?.(occurrence) ?? -1;
    const time = formatClock(startMs / 1000);
    return startMs >= 0 ? t('summary.recordingEvidence', { time }) : '';
  }
  const { occurrences } = voiceprint;
  return (
    <EvidencePopover
      sources={occurrences.map(({ speaker_id, sample_text }) => ({
        speaker: speaker_id,
        text: sample_text ?? '',
      }))}
      locationLabels={occurrences.map(placeOf)}
      sourceLinks={occurrences.map(
        ({ moment_id, sample_text }) =>
          profileReferencePath(
            { source: 'vorlane_moment', external_id: String(moment_id) },
            sample_text,
          ) ?? '',
      )}
    />
  );
}
