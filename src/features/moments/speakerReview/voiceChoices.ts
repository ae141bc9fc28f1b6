import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { SpeakerVoiceprintCandidate } from '#features/speakers/review/calls.ts';

/** A voiceprint that a speaker may be given. */
export interface VoiceChoice {
  voiceprint: Voiceprint;
  /** From 0 to 1; only of those that were compared. */
  similarity?: number;
  /** Who the person is. */
  description: string;
}

/** The voiceprints that a speaker may have: those that sound alike first, then all others by name. */
export function voiceChoices(
  ranked: readonly SpeakerVoiceprintCandidate[],
  voiceprints: readonly Voiceprint[],
  descriptions: Partial<Record<string, string>>,
): VoiceChoice[] {
  const descriptionOf = ({ linked_relation_id = '' }: Voiceprint) =>
    descriptions[linked_relation_id] ?? '';
  const rankedIds = new Set(ranked.map(({ voiceprint }) => voiceprint.feature_id));
  const others = voiceprints
    .filter(({ status, feature_id }) => status === 'active' && !rankedIds.has(feature_id))
    .toSorted(
      (one, other) =>
        one.display_name.localeCompare(other.display_name) ||
        one.feature_id.localeCompare(other.feature_id),
    );
  return [
    ...ranked.map(({ voiceprint, similarity, person_description }) => ({
      voiceprint,
      similarity,
      description: person_description || descriptionOf(voiceprint),
    })),
    ...others.map((voiceprint) => ({ voiceprint, description: descriptionOf(voiceprint) })),
  ];
}

/** Those that a search finds. The chosen one always stays. */
export function findVoices(
  choices: readonly VoiceChoice[],
  search: string,
  chosenId?: string,
): VoiceChoice[] {
  return choices.filter(
    ({ voiceprint, description }) =>
      voiceprint.feature_id === chosenId ||
      hasEveryWord([voiceprint.display_name, description], search),
  );
}
