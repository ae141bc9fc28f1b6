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

/** The user's changes to a suggestion before they accept it. */
export interface SuggestionAcceptOverrides {
  /** Whether the new person also gets the voiceprint that the service has found for them. */
  also_link_voiceprint?: boolean;
  relation_override?: ProfileRelationInput;
  voiceprint_override?: VoiceprintOverride;
}

export type OverridesById = Partial<Record<string, SuggestionAcceptOverrides>>;

/**
 * The result of accepting suggestions. `skipped` has the reasons for suggestions that were not accepted, by suggestion
 * id.
 */
export interface Acceptance {
  accepted: AcceptedSuggestion[];
  skipped: Partial<Record<string, SkipReason>>;
}

/** If the service skips a suggestion for one of these reasons, the suggestion is removed from the list. */
const settledReasons: (SkipReason | undefined)[] = [
  'already_accepted',
  'dismissed',
  'resource_exists',
];

/** Kinds of suggestions that change the user's profile when they are accepted. */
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
 * Returns a function that accepts suggestions. `settled` in its result contains the ids of suggestions that are no
 * longer open.
 */
export function createAcceptance(
  session: AbortSignal,
  findLatest: (id: string) => Suggestion | undefined,
) {
  /** Voice enrollments to use again after a failed request, so that the user needn't record the samples twice. */
  const enrolled = new Map<string, string>();

  /**
   * Sends the request to accept suggestions. If the user's own voice is among them, the user first records samples of
   * it.
   */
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
      // The suggestion may have changed while the user recorded samples, and the service refuses an outdated etag.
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
    const settledIds = ids.filter(
      (id) => acceptedIds.has(id) || settledReasons.includes(skipped[id]),
    );
    return { accepted, skipped, settled: settledIds };
  };
}

/** Updates the profile and the voiceprints after suggestions have been accepted. */
export function updateAfterAcceptance(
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
