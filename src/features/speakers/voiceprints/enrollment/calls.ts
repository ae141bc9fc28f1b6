/*
 * Turns the steps of an enrollment into requests to the service. Every call resolves to the
 * enrollment as the service now sees it, and callers should pass that latest state to the next
 * call, because assessing, committing and cancelling send its `revision` along. While the service
 * is working, `getVoiceprintEnrollment` is the call to repeat until the state settles.
 */
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  AssessVoiceprintEnrollmentSlotRequestSchema,
  CancelVoiceprintEnrollmentFlowRequestSchema,
  CommitVoiceprintEnrollmentFlowRequestSchema,
  CreateVoiceprintEnrollmentFlowRequestSchema,
  VoiceprintEnrollmentFlowSchema,
} from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { sampleSource, type VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { parseVoiceprintEnrollmentFlow, type VoiceprintEnrollmentFlow } from './flow.ts';
import { isSlotSaved } from './slots.ts';

/** Data for starting an enrollment. If the response is lost, the same `key` returns the same enrollment. */
export interface VoiceprintEnrollmentCreateInput {
  /** Empty for a new voiceprint. */
  targetFeatureId: string;
  displayName: string;
  subject?: 'self' | 'other';
  relationId: string;
  key: string;
}

/**
 * Spread into each request, so that all of them check and convert the reply in the same way.
 */
const flowReply = {
  reply: VoiceprintEnrollmentFlowSchema,
  read: parseVoiceprintEnrollmentFlow,
} as const;

/**
 * Sends no revision, because there is no enrollment yet. Only `key` ties a repeated request to the
 * first one.
 */
export const createVoiceprintEnrollment = (
  input: VoiceprintEnrollmentCreateInput,
  signal?: AbortSignal,
) =>
  apiCall('POST', '/voiceprint-enrollment-flows', {
    body: messageBody(CreateVoiceprintEnrollmentFlowRequestSchema, {
      targetFeatureId: input.targetFeatureId,
      displayName: input.displayName,
      subject: enumValue(SpeakerSubject, input.subject),
      linkRelationId: input.relationId,
      idempotency: { key: input.key },
    }),
    signal,
    ...flowReply,
  });

/**
 * Needs only the id, so an enrollment can be fetched again when nothing else about it is known.
 */
export const getVoiceprintEnrollment = (flowId: string, signal?: AbortSignal) =>
  apiCall('GET', path`/voiceprint-enrollment-flows/${flowId}`, { signal, ...flowReply });

/**
 * The reply may arrive before the assessment is finished, so a caller has to check whether the
 * sample is still being processed.
 */
export const assessVoiceprintEnrollment = (
  { id: flowId, revision }: VoiceprintEnrollmentFlow,
  slot: number,
  sample: VoiceprintEnrollmentInput,
  key: string,
  signal?: AbortSignal,
) =>
  apiCall('POST', `${path`/voiceprint-enrollment-flows/${flowId}/slots/${slot}`}:assess`, {
    body: messageBody(AssessVoiceprintEnrollmentSlotRequestSchema, {
      flowId,
      slot,
      expectedRevision: BigInt(revision),
      source: sampleSource(sample),
      sampleLabel: sample.sample_label,
      idempotency: { key },
    }),
    signal,
    ...flowReply,
  });

/**
 * Creates the voiceprint from the samples. Call this only after the user has seen the service's warnings and has
 * confirmed whose voice it is.
 */
export async function commitVoiceprintEnrollment(
  { id: flowId, revision, slots }: VoiceprintEnrollmentFlow,
  key: string,
  signal?: AbortSignal,
) {
  // Covers only the samples that exist. The caller must make sure that none is missing, for
  // example with `isFlowReadyToCommit`.
  const confirmations = slots.map((sample) => {
    // Throws before the request is made, so one unsaved sample rejects the promise and the service
    // hears nothing.
    if (!isSlotSaved(sample)) throw new Error('Assessment must be renewed');
    // Acknowledges all codes, including those that `VoiceprintSlotProgress` hides. The assertion
    // relies on a saved sample having an assessment.
    const { id: assessmentId, reasons: acknowledgedReasonCodes } = sample.assessment!;
    return { slot: sample.slot, assessmentId, identityConfirmed: true, acknowledgedReasonCodes };
  });
  return apiCall('POST', `${path`/voiceprint-enrollment-flows/${flowId}`}:commit`, {
    body: messageBody(CommitVoiceprintEnrollmentFlowRequestSchema, {
      flowId,
      expectedRevision: BigInt(revision),
      confirmations,
      idempotency: { key },
    }),
    signal,
    ...flowReply,
  });
}

/**
 * Takes no idempotency key, unlike the other calls that change an enrollment.
 */
export const cancelVoiceprintEnrollment = (
  { id: flowId, revision }: VoiceprintEnrollmentFlow,
  signal?: AbortSignal,
) =>
  apiCall('POST', `${path`/voiceprint-enrollment-flows/${flowId}`}:cancel`, {
    body: messageBody(CancelVoiceprintEnrollmentFlowRequestSchema, {
      flowId,
      expectedRevision: BigInt(revision),
    }),
    signal,
    ...flowReply,
  });
