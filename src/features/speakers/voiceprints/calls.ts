/*
 * Holds the requests about voiceprints. Reads and small changes are a single `apiCall`, whose
 * `read` function turns the decoded message into a plain object. Registration and the two
 * deletions go through `changeVoiceprints` instead, because the service runs them as jobs, and
 * each checks the kind of result before using it. Nothing is cached here, so callers must put a
 * returned voiceprint into their own store.
 */
import { randomUuid } from '#base/random.ts';
import { parseVoiceprint, readVoiceprint } from '#models/speakers/voiceprint.ts';
import { parseVoiceprintHistoryReconciliation } from '#models/speakers/voiceprintHistory.ts';
import { parseVoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  DeleteVoiceprintRequestSchema,
  DeleteVoiceprintSampleRequestSchema,
} from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import {
  GetSpeakerVoicePreviewRequestSchema,
  GetVoiceprintSamplePreviewRequestSchema,
  SpeakerVoicePreviewSchema,
  VoiceprintSamplePreviewSchema,
} from '#schema/vorlane/voiceprint/v1/preview_pb.ts';
import { GetVoiceprintHistoryReconciliationResponseSchema } from '#schema/vorlane/voiceprint/v1/reconciliation_pb.ts';
import { RegisterVoiceprintRequestSchema } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import { VoiceprintReviewCapabilitiesSchema } from '#schema/vorlane/voiceprint/v1/speaker_review_pb.ts';
import {
  GetVoiceprintRequestSchema,
  ListVoiceprintsRequestSchema,
  ListVoiceprintsResponseSchema,
  SetVoiceprintDisplayNameRequestSchema,
  SetVoiceprintRelationRequestSchema,
  SetVoiceprintSubjectRequestSchema,
  VoiceprintResponseSchema,
  VoiceprintSampleScene,
  VoiceprintSampleSource,
  VoiceprintStatus,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { parseSpeakerVoicePreview, parseVoiceprintSamplePreview } from '../voicePreviews.ts';
import { sampleSource, type VoiceprintEnrollmentInput } from './enrollmentInput.ts';
import { changeVoiceprints } from './voiceprintJobs.ts';

/**
 * Names the accepted statuses rather than the excluded ones, so a status that is added to the
 * service later stays hidden until it is listed here. DELETED belongs here because a caller can
 * ask for deleted voiceprints.
 */
const listedStatuses = [VoiceprintStatus.ACTIVE, VoiceprintStatus.DELETED];

/**
 * Options of the calls that run as jobs. The signal goes to `changeVoiceprints`.
 */
interface Stoppable {
  signal?: AbortSignal;
}

/** Returns the user's voiceprints, except those that are not ready or have a status that this client doesn't know. */
export const listVoiceprints = ({ include_deleted = false, relation_id = '' } = {}) =>
  apiCall('GET', '/voiceprints', {
    query: messageBody(ListVoiceprintsRequestSchema, {
      includeDeleted: include_deleted,
      relationId: relation_id,
    }),
    reply: ListVoiceprintsResponseSchema,
    // Filters before parsing, while the status is still the number from the message, so
    // `parseVoiceprint` gets only voiceprints with a listed status. Of ACTIVE, PENDING and 99,
    // only the first remains.
    read: ({ voiceprints }) =>
      voiceprints.filter(({ status }) => listedStatuses.includes(status)).map(parseVoiceprint),
  });

/**
 * Unlike the list, this doesn't filter by status. A voiceprint that has been deleted rejects with
 * status 404.
 */
export const getVoiceprint = (featureId: string) =>
  apiCall('GET', path`/voiceprints/${featureId}`, {
    query: messageBody(GetVoiceprintRequestSchema, { featureId }),
    reply: VoiceprintResponseSchema,
    read: readVoiceprint,
  });

/**
 * Like the other setters, returns the whole voiceprint after the change, so the caller can replace
 * its copy without loading it again.
 */
export const setVoiceprintDisplayName = (featureId: string, displayName: string) =>
  apiCall('PUT', path`/voiceprints/${featureId}/display-name`, {
    body: messageBody(SetVoiceprintDisplayNameRequestSchema, { featureId, displayName }),
    reply: VoiceprintResponseSchema,
    read: readVoiceprint,
  });

/**
 * `enumValue` translates the word into the enum value that the message needs.
 */
export const setVoiceprintSubject = (featureId: string, subject: 'self' | 'other') =>
  apiCall('PUT', path`/voiceprints/${featureId}/subject`, {
    body: messageBody(SetVoiceprintSubjectRequestSchema, {
      subject: enumValue(SpeakerSubject, subject),
    }),
    reply: VoiceprintResponseSchema,
    read: readVoiceprint,
  });

/** An empty relation id removes the link to a person. */
export const setVoiceprintRelation = (featureId: string, relationId: string) =>
  apiCall('PUT', path`/voiceprints/${featureId}/relation`, {
    body: messageBody(SetVoiceprintRelationRequestSchema, { featureId, relationId }),
    reply: VoiceprintResponseSchema,
    read: readVoiceprint,
  });

/**
 * The download URL in the answer expires, so a stored preview can't be played indefinitely.
 */
export const getVoiceprintSamplePreview = (featureId: string, sampleId: string) =>
  apiCall('GET', path`/voiceprints/${featureId}/samples/${sampleId}/preview`, {
    query: messageBody(GetVoiceprintSamplePreviewRequestSchema, { featureId, sampleId }),
    reply: VoiceprintSamplePreviewSchema,
    read: parseVoiceprintSamplePreview,
  });

/**
 * The message has a 64-bit id, hence the BigInt. The conversion throws a RangeError for a number
 * that isn't an integer, such as 1.5, before anything is sent.
 */
export const getSpeakerVoicePreview = (momentId: number, speakerId: string) =>
  apiCall('GET', path`/moments/${momentId}/speaker-voice-preview`, {
    query: messageBody(GetSpeakerVoicePreviewRequestSchema, {
      momentId: BigInt(momentId),
      speakerId,
    }),
    reply: SpeakerVoicePreviewSchema,
    read: parseSpeakerVoicePreview,
  });

/**
 * Creates a voiceprint, or adds the sample to an existing one if the input names a voiceprint to
 * merge into. The sample can be a recording or a speaker in a moment, which `sampleSource` puts
 * into the form that the request needs. Resolves when the job is completed, with a result that
 * also tells whether a voiceprint was created or merged.
 */
export async function registerVoiceprint(
  input: VoiceprintEnrollmentInput,
  { signal }: Stoppable = {},
) {
  // An input without source and scene counts as a live recording on a desktop. The idempotency key
  // identifies the registration: a caller that may repeat the same one must pass the same key each
  // time, since otherwise every call gets a new random key and counts as a separate registration.
  const request = messageBody(RegisterVoiceprintRequestSchema, {
    source: sampleSource(input, {
      source: enumValue(VoiceprintSampleSource, input.source ?? 'live_recording'),
      scene: enumValue(VoiceprintSampleScene, input.scene ?? 'desktop'),
    }),
    sampleLabel: input.sample_label,
    displayName: input.display_name,
    subject: enumValue(SpeakerSubject, input.subject),
    mergeIntoFeatureId: input.merge_into_feature_id,
    linkRelationId: input.link_relation_id,
    idempotency: { key: input.idempotency_key ?? randomUuid() },
  });
  const result = await changeVoiceprints('/voiceprint-registration-jobs', request, signal);
  // A completed job can carry the result of another kind of change, such as a merge. Failing here
  // keeps such a result from being read as a registration, and also narrows the type for the next
  // line.
  if (result.case !== 'register')
    throw new Error('Voiceprint registration completed without a registration result');
  return parseVoiceprintRegistrationResult(result.value);
}

/**
 * Resolves with the voiceprint as it is without the sample. Its list of samples is empty if this
 * was the last one.
 */
export async function deleteVoiceprintSample(
  featureId: string,
  sampleId: string,
  { signal }: Stoppable = {},
) {
  const address = path`/voiceprints/${featureId}/samples/${sampleId}/deletion-jobs`;
  // The key is new for each call and can't be passed in, so calling this again makes a separate
  // request.
  const idempotency = { key: randomUuid() };
  const request = messageBody(DeleteVoiceprintSampleRequestSchema, {
    featureId,
    sampleId,
    idempotency,
  });
  const result = await changeVoiceprints(address, request, signal);
  if (result.case !== 'deleteSample')
    throw new Error('Voiceprint sample deletion completed without a result');
  return readVoiceprint(result.value);
}

/**
 * Resolves with nothing, but only after the job is completed, so the caller may then remove the
 * voiceprint from its list.
 */
export async function deleteVoiceprint(
  featureId: string,
  { signal }: Stoppable = {},
): Promise<void> {
  const idempotency = { key: randomUuid() };
  const request = messageBody(DeleteVoiceprintRequestSchema, { featureId, idempotency });
  const address = path`/voiceprints/${featureId}/deletion-jobs`;
  const result = await changeVoiceprints(address, request, signal);
  // The result's content isn't used. Its kind alone confirms that the job was the deletion of a
  // whole voiceprint and not, for example, of one sample.
  if (result.case !== 'deleteFeature')
    throw new Error('Voiceprint deletion completed without a result');
}

/** Returns the progress of updating earlier recordings after a change of voiceprints. */
export const getVoiceprintHistoryReconciliation = (reconciliationId: string) =>
  apiCall('GET', path`/voiceprint-history-reconciliations/${reconciliationId}`, {
    reply: GetVoiceprintHistoryReconciliationResponseSchema,
    // The progress is nested in the answer and may be missing there. `requirePart` turns that into
    // an error that names the part, so the parser doesn't have to deal with undefined.
    read: ({ reconciliation }) =>
      parseVoiceprintHistoryReconciliation(
        requirePart(reconciliation, 'voiceprint history reconciliation'),
      ),
  });

/** Returns which functions for voiceprints the service supports. */
export const getVoiceprintReviewCapabilities = (signal?: AbortSignal) =>
  apiCall('GET', '/voiceprints/review-capabilities', {
    signal,
    reply: VoiceprintReviewCapabilitiesSchema,
    // Copies each field by name, so a capability that is added to the schema stays invisible to
    // callers until it gets a line here. `VoiceprintRecorder` chooses its recorder by
    // `assessed_enrollment_supported`, and `VoiceprintRows` offers merging by `merge_supported`.
    read: (capabilities) => ({
      review_ready_supported: capabilities.reviewReadySupported,
      ranked_candidates_supported: capabilities.rankedCandidatesSupported,
      merge_supported: capabilities.mergeSupported,
      assessed_enrollment_supported: capabilities.assessedEnrollmentSupported,
      post_recording_review_supported: capabilities.postRecordingReviewSupported,
    }),
  });
