import type { SpeakerVoiceprintCandidate } from '#features/speakers/review/calls.ts';
import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';

/** A voiceprint that the user can assign to a speaker. */
export interface VoiceChoice {
  voiceprint: Voiceprint;
  /** From 0 to 1. Undefined if the service hasn't compared the voices. */
  similarity?: number;
  /** Describes the person to whom the voiceprint belongs. */
  description: string;
}

/**
 * Returns the voiceprints that the user can assign to a speaker. Similar voices come first, then all others by name.
 */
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

/** Returns the voiceprints that match the search. The selected voiceprint is always included. */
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
