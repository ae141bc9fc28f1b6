import type { ProfileRelationInput } from '#features/people/calls.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { trackVoiceprintHistory } from '#features/speakers/voiceprints/historyStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import type { AcceptedSuggestion, SkipReason } from '../suggestions/actions/acceptedSuggestion.ts';
import { suggestionActionsApi } from '../suggestions/actions/api.ts';
import type { AcceptItem, VoiceprintOverride } from '../suggestions/actions/calls.ts';
import type { Suggestion, SuggestionKind } from '../suggestions/suggestion.ts';
import { enrollSuggestedVoices } from './enrollSuggestedVoices.ts';

/** What the user has changed of a suggestion before accepting it. */
export interface SuggestionAcceptOverrides {
  /** The voice that was heard with a new person becomes known as theirs. */
  also_link_voiceprint?: boolean;
  relation_override?: ProfileRelationInput;
  voiceprint_override?: VoiceprintOverride;
}

export type OverridesById = Partial<Record<string, SuggestionAcceptOverrides>>;

/** What became of the suggestions that the user accepted, by their ids for those that were left out. */
export interface Acceptance {
  accepted: AcceptedSuggestion[];
  skipped: Partial<Record<string, SkipReason>>;
}

/** Left out for good: there is nothing more to decide. */
const settledReasons: (SkipReason | undefined)[] = [
  'already_accepted',
  'dismissed',
  'resource_exists',
];

/** A change of these also changes what the profile tells. */
const profileKinds: SuggestionKind[] = ['profile_relation', 'profile_goal'];

const idOf = ({ suggestion_id }: { suggestion_id: string }): string => suggestion_id;

function acceptItem(
  { suggestion_id, etag, voiceprint }: Suggestion,
  { voiceprint_override, ...overrides }: SuggestionAcceptOverrides = {},
  enrollment_flow_id?: string,
): AcceptItem {
  const voice = voiceprint &&
    voiceprint_override && { ...voiceprint_override, occurrences: voiceprint.occurrences };
  return {
    suggestion_id,
    expected_etag: etag,
    enrollment_flow_id,
    ...overrides,
    voiceprint_override: voice,
  };
}

/** Asks the service to take over what was suggested. `settled` are the ids of which nothing is left to decide. */
export async function askToAccept(
  chosen: readonly Suggestion[],
  overrides: OverridesById,
  session: AbortSignal,
): Promise<Acceptance & { settled: string[] }> {
  const overridesOf = (suggestion: Suggestion) => overrides[idOf(suggestion)];
  const flows = await enrollSuggestedVoices(
    chosen,
    (suggestion) => overridesOf(suggestion)?.voiceprint_override,
    session,
  );
  session.throwIfAborted();
  const answer = await suggestionActionsApi.acceptSuggestions(
    chosen.map((each) => acceptItem(each, overridesOf(each), flows.get(idOf(each)))),
  );
  session.throwIfAborted();

  const { accepted } = answer;
  const acceptedIds = new Set(accepted.map(idOf));
  const reasons = new Map(answer.skipped.map((each) => [idOf(each), each.reason]));
  const ids = chosen.map(idOf);
  const skipped: Acceptance['skipped'] = Object.fromEntries(
    ids.filter((id) => !acceptedIds.has(id)).map((id) => [id, reasons.get(id) ?? 'unknown']),
  );
  const settled = ids.filter((id) => acceptedIds.has(id) || settledReasons.includes(skipped[id]));
  return { accepted, skipped, settled };
}

/** What the others of the application learn of what was accepted. */
export function tellOfAccepted(
  accepted: readonly AcceptedSuggestion[],
  kinds: readonly SuggestionKind[],
): void {
  if (kinds.some((kind) => profileKinds.includes(kind)))
    void useProfileStore.getState().loadProfile(true);
  for (const each of accepted) {
    for (const voiceprint of [each.voiceprint, each.linked_voiceprint])
      if (voiceprint) useVoiceprintStore.getState().upsert(voiceprint);
    trackVoiceprintHistory(each.voiceprint_history_reconciliation);
  }
}
