/*
 * Turns the reason codes of an assessment into text keys for the user, dropping the codes that are
 * deliberately not told.
 */
import type { TextKey } from '#texts/keys.ts';

/** What the service's codes say about a sample. Those that help nobody to record a better one are not told. */
const texts: Record<string, TextKey | undefined> = {
  audio_empty_silent_or_too_short: 'voiceprintEnrollment.audio_empty_silent_or_too_short',
  short_effective_speech: 'voiceprintEnrollment.short_effective_speech',
  low_speech_ratio: 'voiceprintEnrollment.low_speech_ratio',
  possible_clipping: 'voiceprintEnrollment.possible_clipping',
  identity_or_recording_condition_difference:
    'voiceprintEnrollment.identity_or_recording_condition_difference',
  possible_existing_identity: 'voiceprintEnrollment.possible_existing_identity',
  reference_changed_during_assessment: 'voiceprintEnrollment.reference_changed_during_assessment',
  compatible_reference_set_incomplete: 'voiceprintEnrollment.compatible_reference_set_incomplete',
};
/**
 * These codes must be filtered out before the lookup. They have no entry in `texts`, so they would
 * otherwise appear as the general warning.
 */
const untold = ['reference_sparse', 'reference_inconsistent'];

/**
 * Keeps the order of the codes. For example, `reference_sparse`, `low_speech_ratio` and an unknown
 * code give two keys: the one for the low speech ratio, then the general warning.
 */
export const reasonTexts = (reasons: readonly string[]): TextKey[] =>
  reasons
    .filter((reason) => !untold.includes(reason))
    .map((reason) => texts[reason] ?? 'voiceprintEnrollment.warning');
