/*
 * Accepts a suggested voice in one of two ways. With an enrollment flow, the voiceprint has
 * already been registered, so the outcome holds the finished record. Without one, a registration
 * job is started from the conversation, and the outcome holds that job instead.
 */
import type { JsonObject } from '@bufbuild/protobuf';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  type AcceptedSuggestion,
  AcceptedSuggestionSchema,
  type AcceptSuggestionItem,
} from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import type { VoiceprintSuggestionPayload } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import {
  StartVoiceprintMutationJobResponseSchema,
  type VoiceprintMutationJob,
} from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { RegisterVoiceprintRequestSchema } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import type { ServiceContext } from '../../controller.ts';
import { enrollmentFlowsOf } from '../../voiceprints/enrollment.ts';

interface Outcome {
  accepted?: AcceptedSuggestion;
  /** Set if the voiceprint is still being made when the response is sent. */
  voiceprintJob?: VoiceprintMutationJob;
}

/**
 * Accepts a suggested voice. The voiceprint comes from the samples that the user has recorded, or else from the
 * conversation.
 */
export async function acceptVoice(
  context: ServiceContext,
  uid: number,
  suggested: VoiceprintSuggestionPayload,
  { suggestionId, enrollmentFlowId, override }: AcceptSuggestionItem,
): Promise<Outcome> {
  if (enrollmentFlowId) {
    const flow = enrollmentFlowsOf(context.state).get(uid, enrollmentFlowId);
    const result = flow.registrationJob?.result;
    // A flow without a finished registration gives an empty outcome, with neither a record nor a
    // job.
    if (result?.case !== 'register') return {};
    const { voiceprint: value, historyReconciliation } = result.value;
    return {
      accepted: create(AcceptedSuggestionSchema, {
        suggestionId,
        created: { case: 'voiceprint', value: value! },
        voiceprintHistoryReconciliation: historyReconciliation,
      }),
    };
  }
  const voice = override.case === 'voiceprint' ? override.value : suggested;
  // The place where the voice was heard comes from the suggestion even if the user has changed the
  // name, the subject or the person. Only the first occurrence is used, so there must be at least
  // one.
  const { momentId, speakerId } = suggested.occurrences[0]!;
  const request = create(RegisterVoiceprintRequestSchema, {
    source: { case: 'fromMoment', value: { momentId, speakerId } },
    displayName: voice.suggestedDisplayName,
    subject: voice.speakerSubject,
    linkRelationId: voice.suggestedRelationId,
  });
  // The job is started with a request to the service's own API on behalf of the user. Its body is
  // JSON, so the typed request is converted here and the answer is converted back below.
  const body = toJson(RegisterVoiceprintRequestSchema, request) as JsonObject;
  const answer = await context.api.as(uid, 'POST /voiceprint-registration-jobs', body);
  return {
    voiceprintJob: fromJson(StartVoiceprintMutationJobResponseSchema, answer.body).job,
  };
}
