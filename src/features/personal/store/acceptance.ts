import type { ProfileRelationInput } from '#models/people/calls.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { trackVoiceprintHistory } from '#features/speakers/voiceprints/historyStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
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

/**
 * What asks the service to take over suggestions. `settled` are the ids of those of which nothing is left to decide.
 * `findLatest` gives a suggestion as it is now.
 */
export function createAcceptance(
  session: AbortSignal,
  findLatest: (id: string) => Suggestion | undefined,
) {
  /** The enrollments of voices whose suggestions the service could not be told about yet. */
  const enrolled = new Map<string, string>();

  /** Tells the service, once the user has given samples of the voices among them. */
  async function send(chosen: readonly Suggestion[], overrides: OverridesById) {
    const overridesOf = (suggestion: Suggestion) => overrides[idOf(suggestion)];
    const flows = await enrollSuggestedVoices(
      chosen,
      (suggestion) => overridesOf(suggestion)?.voiceprint_override,
      session,
      enrolled,
    );
    session.throwIfAborted();
    const items = chosen.map((each) => {
      const flow = flows.get(idOf(each));
      // While the user spoke, the voice may have been heard again.
      const latest = flow === undefined ? each : (findLatest(idOf(each)) ?? each);
      return acceptItem(latest, overridesOf(each), flow);
    });
    try {
      const answer = await suggestionActionsApi.acceptSuggestions(items);
      enrolled.clear();
      return answer;
    } catch (failure) {
      if (!isRetryableError(failure)) enrolled.clear();
      throw failure;
    }
  }

  return async (
    chosen: readonly Suggestion[],
    overrides: OverridesById,
  ): Promise<Acceptance & { settled: string[] }> => {
    const answer = await send(chosen, overrides);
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
  };
}

/** What the others of the application learn of what was accepted. */
export function tellOfAccepted(
  accepted: readonly AcceptedSuggestion[],
  kinds: readonly SuggestionKind[],
): void {
  if (kinds.some((kind) => profileKinds.includes(kind)))
    void useProfileStore.getState().loadProfile({ force: true });
  for (const each of accepted) {
    for (const voiceprint of [each.voiceprint, each.linked_voiceprint])
      if (voiceprint) useVoiceprintStore.getState().upsert(voiceprint);
    trackVoiceprintHistory(each.voiceprint_history_reconciliation);
  }
}
