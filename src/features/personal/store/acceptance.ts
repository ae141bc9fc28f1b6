import { useProfileStore } from '#features/profile/profileStore.ts';
import { trackVoiceprintHistory } from '#features/speakers/voiceprints/historyStore.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import type {
  AcceptedSuggestion,
  SkippedSuggestion,
  SkipReason,
} from '../suggestions/actions/acceptedSuggestion.ts';
import { suggestionActionsApi } from '../suggestions/actions/api.ts';
import type { AcceptItem, VoiceprintOverride } from '../suggestions/actions/calls.ts';
import type { Suggestion, SuggestionKind } from '../suggestions/suggestion.ts';
import { createVoiceEnrollments } from './voiceEnrollments.ts';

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

/** The service skips a suggestion for one of these reasons if the suggestion is no longer open. */
const closedReasons: SkipReason[] = ['already_accepted', 'dismissed', 'resource_exists'];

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

function toAcceptance(
  chosen: readonly Suggestion[],
  accepted: AcceptedSuggestion[],
  skipped: readonly SkippedSuggestion[],
): Acceptance {
  const acceptedIds = new Set(accepted.map(idOf));
  const reasons = new Map(skipped.map((each) => [idOf(each), each.reason]));
  const skippedIds = chosen.map(idOf).filter((id) => !acceptedIds.has(id));
  return {
    accepted,
    skipped: Object.fromEntries(skippedIds.map((id) => [id, reasons.get(id) ?? 'unknown'])),
  };
}

/** Whether a suggestion is no longer open, because it was accepted now or decided before. */
export function isClosed({ skipped }: Acceptance, suggestion: Suggestion): boolean {
  const reason = skipped[idOf(suggestion)];
  return reason === undefined || closedReasons.includes(reason);
}

/** Returns a function that accepts suggestions. `findLatest` returns the current version of a suggestion. */
export function createAcceptance(
  session: AbortSignal,
  findLatest: (id: string) => Suggestion | undefined,
) {
  const enrollments = createVoiceEnrollments(session);

  /** Lets the user record samples if their own voice is among the suggestions. Returns the items of the request. */
  async function prepareItems(
    chosen: readonly Suggestion[],
    overrides: OverridesById,
  ): Promise<AcceptItem[]> {
    const enrollmentIds = await enrollments.enrollOwnVoice(
      chosen,
      (suggestion) => overrides[idOf(suggestion)]?.voiceprint_override,
    );
    session.throwIfAborted();
    return chosen.map((suggestion) => {
      const id = idOf(suggestion);
      const enrollmentId = enrollmentIds.get(id);
      // The suggestion may have changed while the user recorded samples, and the service refuses an outdated etag.
      const latest = enrollmentId === undefined ? suggestion : (findLatest(id) ?? suggestion);
      return acceptItem(latest, overrides[id], enrollmentId);
    });
  }

  return async (chosen: readonly Suggestion[], overrides: OverridesById): Promise<Acceptance> => {
    const items = await prepareItems(chosen, overrides);
    try {
      const { accepted, skipped } = await suggestionActionsApi.acceptSuggestions(items);
      enrollments.forgetFinished();
      session.throwIfAborted();
      return toAcceptance(chosen, accepted, skipped);
    } catch (failure) {
      if (!isRetryableError(failure)) enrollments.forgetFinished();
      throw failure;
    }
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
