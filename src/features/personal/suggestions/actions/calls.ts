/*
 * Sends the user's answers to suggestions to the service. Accepting takes two stages: the reply
 * settles some suggestions at once and names others as pending, whose voiceprints are created by
 * jobs. These jobs are followed to their end, and their outcomes are added to the same two lists,
 * so callers see only accepted or skipped. Dismissing is a single request without a mapped result.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { publishScheduleChange } from '#features/schedules/scheduleChanges.ts';
import { followVoiceprintMutationJob } from '#features/speakers/voiceprints/voiceprintJobs.ts';
import { type ProfileRelationInput, relationBody } from '#models/people/calls.ts';
import { parseVoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  AcceptSuggestionsRequestSchema,
  AcceptSuggestionsResponseSchema,
  type AcceptSuggestionItemSchema,
  DismissSuggestionsRequestSchema,
  type PendingSuggestionAcceptance,
} from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { canOutlivePage } from '#transport/calls/canOutlivePage.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import type { VoiceprintOccurrence } from '../suggestion.ts';
import {
  type AcceptedSuggestion,
  mapAcceptedSuggestion,
  mapSkippedSuggestion,
  type SkippedSuggestion,
} from './acceptedSuggestion.ts';

/** The name and person that the user has chosen for a suggested voice. */
export interface VoiceprintOverride {
  suggested_display_name: string;
  speaker_subject: 'self' | 'other' | 'unspecified';
  suggested_relation_id?: string;
  suggested_relation_name?: string;
}

export interface AcceptItem {
  suggestion_id: string;
  /** The version of the suggestion that the user saw. The service doesn't accept any other version. */
  expected_etag: string;
  /** The enrollment in which the user recorded samples of the voice. */
  enrollment_flow_id?: string;
  also_link_voiceprint?: boolean;
  relation_override?: ProfileRelationInput;
  /**
   * Adds the occurrences to what the user has chosen, because the request sends both in one
   * override.
   */
  voiceprint_override?: VoiceprintOverride & { occurrences: readonly VoiceprintOccurrence[] };
}

/**
 * Taken from the request schema, so the compiler checks the case names and values below against
 * it.
 */
type Override = MessageInitShape<typeof AcceptSuggestionItemSchema>['override'];

/**
 * An item carries one override at most. If both are set, the relation wins and the voiceprint
 * override is not sent. Without either, the suggestion is accepted as it stands.
 */
function overrideOf({ relation_override, voiceprint_override: voice }: AcceptItem): Override {
  if (relation_override) return { case: 'relation', value: relationBody(relation_override) };
  if (!voice) return undefined;
  // The schema takes the moment id and the speaking time as `bigint`, so 1500 ms becomes `1500n`.
  // `BigInt` throws a `RangeError` for a number with a fraction, so these values have to be whole.
  return {
    case: 'voiceprint',
    value: {
      suggestedDisplayName: voice.suggested_display_name,
      speakerSubject: enumValue(SpeakerSubject, voice.speaker_subject),
      suggestedRelationId: voice.suggested_relation_id,
      suggestedRelationName: voice.suggested_relation_name,
      occurrences: voice.occurrences.map((occurrence) => ({
        momentId: BigInt(occurrence.moment_id),
        speakerId: occurrence.speaker_id,
        speakingMs: BigInt(occurrence.speaking_ms),
        segmentCount: occurrence.segment_count,
        sampleText: occurrence.sample_text,
        occurredAt: dateTextToTimestamp(occurrence.occurred_at),
      })),
    },
  };
}

/** Waits until the service has created the voiceprint for an accepted suggestion. */
async function awaitVoiceprint({
  suggestionId: suggestion_id,
  voiceprintJob,
}: PendingSuggestionAcceptance): Promise<AcceptedSuggestion> {
  // A pending item without a job can't be followed. The error ends up in the `catch` of
  // `acceptSuggestions`, which counts the item as skipped.
  const job = requirePart(voiceprintJob, 'voiceprint mutation job');
  const { result } = await followVoiceprintMutationJob(job);
  // A job result can be of several cases. Only a registration contains a voiceprint, and this
  // check also narrows the type for the parser below.
  if (result.case !== 'register')
    throw new Error('Voiceprint acceptance completed without a registration result');
  const voiceprint = parseVoiceprintRegistrationResult(result.value);
  // The type requires `created_hotwords`, so it is an empty list here. The reconciliation is
  // copied from the voiceprint to the place where `mapAcceptedSuggestion` also puts it.
  return {
    suggestion_id: requirePart(suggestion_id, 'suggestion_id'),
    voiceprint,
    voiceprint_history_reconciliation: voiceprint.history_reconciliation,
    created_hotwords: [],
  };
}

/** Accepts suggestions, and returns the result for each of them. */
export async function acceptSuggestions(
  items: readonly AcceptItem[],
): Promise<{ accepted: AcceptedSuggestion[]; skipped: SkippedSuggestion[] }> {
  // Read before the request, so that the schedule event carries the session in which the user
  // accepted, even if the session changes before the reply arrives.
  const generation = currentSessionGeneration();
  const body = messageBody(AcceptSuggestionsRequestSchema, {
    items: items.map((item) => ({
      suggestionId: item.suggestion_id,
      expectedEtag: item.expected_etag,
      enrollmentFlowId: item.enrollment_flow_id,
      alsoLinkVoiceprint: item.also_link_voiceprint,
      override: overrideOf(item),
    })),
  });
  // `keepalive` lets the browser finish the request after the page is closed. Browsers limit the
  // size of such bodies, so the decision depends on the body.
  const { accepted, skipped, pending } = await apiCall('POST', '/suggestions:accept', {
    body,
    keepalive: canOutlivePage(body),
    reply: AcceptSuggestionsResponseSchema,
    read(reply) {
      // An accepted suggestion may have created an appointment, so the schedule has to be loaded again.
      publishScheduleChange({ type: 'invalidate' }, generation);
      return {
        accepted: reply.accepted.map(mapAcceptedSuggestion),
        skipped: reply.skipped.map(mapSkippedSuggestion),
        pending: reply.pending,
      };
    },
  });
  // Jobs are followed one after another, and the function returns only when the last one has
  // ended. Their results come after those from the reply, so the order can differ from that of
  // `items`.
  for (const item of pending) {
    // Each job has its own `try`, so a failure affects one suggestion and the results already
    // collected are kept. With two pending items of which the first fails, the second can still be
    // accepted.
    try {
      accepted.push(await awaitVoiceprint(item));
    } catch {
      skipped.push({ suggestion_id: item.suggestionId, reason: 'unknown' });
    }
  }
  return { accepted, skipped };
}

/**
 * Copies the ids, because the message takes a mutable array and the parameter is read-only.
 */
export const dismissSuggestions = (suggestionIds: readonly string[]) =>
  apiCall('POST', '/suggestions:dismiss', {
    body: messageBody(DismissSuggestionsRequestSchema, { suggestionIds: [...suggestionIds] }),
  });
