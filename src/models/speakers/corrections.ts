/*
 * Translates speaker corrections between plain records and protobuf messages, in both directions.
 * A request goes out through `buildCorrectMomentSpeakerRequest`, and the service's correction
 * comes back through `parseMomentSpeakerCorrection`, which contains the request again. The message
 * holds one target with a case, while the record has two optional fields; `buildTarget` and
 * `parseTarget` convert between these forms and must change together. Revisions are decimal
 * strings in the records, so they keep digits that a number would round. Incomplete replies throw
 * instead of giving a partial record.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { enumValue, enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { type SpeakerSubjectName, speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import {
  type CorrectMomentSpeakerRequest,
  type CorrectMomentSpeakerRequestSchema,
  type MomentSpeakerCorrection as MomentSpeakerCorrectionMessage,
  MomentSpeakerCorrectionStatus,
  type SpeakerCorrectionCapabilities as SpeakerCorrectionCapabilitiesMessage,
  type SpeakerCorrectionStep as SpeakerCorrectionStepMessage,
  SpeakerCorrectionStepState,
} from '#schema/vorlane/voiceprint/v1/speaker_correction_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';
import { parseRunSpeaker, type RunSpeaker } from './map/runSpeaker.ts';
import {
  parseVoiceprintRegistrationResult,
  type VoiceprintRegistrationResult,
} from './voiceprintRegistration.ts';

/** The service's support for correcting speakers. */
export interface SpeakerCorrectionCapabilities {
  /** Whether the service accepts corrections. */
  enabled: boolean;
  speaker_continuity_enabled: boolean;
}

/** Assigns a speaker of a moment to an existing voiceprint, or to a new voiceprint. */
export interface SpeakerCorrectionRequest {
  moment_id: number;
  speaker_id: string;
  /**
   * Also the key under which `SpeakerCorrectionEntries` stores the correction.
   */
  idempotency_key: string;
  /** The revision of the speaker map that the user saw, as a decimal number. */
  expected_speaker_map_revision: string;
  restore_separate_speaker: boolean;
  /**
   * Ignored if `new_voiceprint` is set.
   */
  existing_feature_id?: string;
  new_voiceprint?: {
    display_name: string;
    subject: SpeakerSubjectName;
    link_relation_id: string;
    /** Voiceprints that the service must not use for this speaker. */
    excluded_feature_ids: string[];
    force_create: boolean;
  };
}

export interface SpeakerCorrectionStep {
  state: WordOf<typeof SpeakerCorrectionStepState>;
  error?: ProcessingError;
}

/** A correction, with the state of each step that the service carries out. */
export interface MomentSpeakerCorrection {
  correction_id: string;
  request: SpeakerCorrectionRequest;
  status: WordOf<typeof MomentSpeakerCorrectionStatus>;
  /** The speaker after the correction. */
  speaker?: RunSpeaker;
  /**
   * A decimal string, in the same form as `expected_speaker_map_revision`.
   */
  speaker_map_revision: string;
  identity_sync: SpeakerCorrectionStep;
  enrollment: SpeakerCorrectionStep;
  prior_sample_cleanup: SpeakerCorrectionStep;
  /**
   * Outlasts the status: `isSpeakerCorrectionRunning` still counts a correction as running while
   * this step is pending or running, even if the status is neither queued nor running.
   */
  compensation: SpeakerCorrectionStep;
  voiceprint?: VoiceprintRegistrationResult;
  /** Empty if the service sends no time. */
  updated_at: string;
}

export const parseSpeakerCorrectionCapabilities = (
  capabilities: SpeakerCorrectionCapabilitiesMessage,
): SpeakerCorrectionCapabilities => ({
  enabled: capabilities.enabled,
  speaker_continuity_enabled: capabilities.speakerContinuityEnabled,
});

function buildTarget({
  existing_feature_id,
  new_voiceprint: voiceprint,
}: SpeakerCorrectionRequest): MessageInitShape<typeof CorrectMomentSpeakerRequestSchema>['target'] {
  // The new voiceprint decides the case, so a request with both fields set is sent as a new
  // voiceprint.
  if (!voiceprint) return { case: 'existingFeatureId', value: existing_feature_id ?? '' };
  const value = {
    displayName: voiceprint.display_name,
    subject: enumValue(SpeakerSubject, voiceprint.subject),
    linkRelationId: voiceprint.link_relation_id,
    excludedFeatureIds: voiceprint.excluded_feature_ids,
    forceCreate: voiceprint.force_create,
  };
  return { case: 'newVoiceprint', value };
}

export function buildCorrectMomentSpeakerRequest(
  request: SpeakerCorrectionRequest,
): MessageInitShape<typeof CorrectMomentSpeakerRequestSchema> {
  // BigInt alone is too lenient for this check: it reads blank text as 0n and "0x1f" as 31n, so a
  // missing revision would be sent as revision 0. With the pattern, only plain digits pass, such
  // as "12", which becomes 12n.
  if (!/^\d+$/.test(request.expected_speaker_map_revision))
    throw new Error('Speaker map revision is required');
  return {
    momentId: BigInt(request.moment_id),
    speakerId: request.speaker_id,
    target: buildTarget(request),
    idempotency: { key: request.idempotency_key },
    expectedSpeakerMapRevision: BigInt(request.expected_speaker_map_revision),
    restoreSeparateSpeaker: request.restore_separate_speaker,
  };
}

/**
 * The reverse of `buildTarget`. The result has exactly one of the two fields, so spreading it into
 * a request can't leave both set.
 */
function parseTarget({
  target,
}: CorrectMomentSpeakerRequest): Pick<
  SpeakerCorrectionRequest,
  'existing_feature_id' | 'new_voiceprint'
> {
  if (target.case === 'existingFeatureId') return { existing_feature_id: target.value };
  // A protobuf oneof that is not set has no case. Once this is ruled out, the new voiceprint is
  // the only case left, which is what gives `value` its type below.
  if (!target.case) throw new Error('Speaker correction target is missing');
  const { value } = target;
  return {
    new_voiceprint: {
      display_name: value.displayName,
      subject: speakerSubjectName(value.subject),
      link_relation_id: value.linkRelationId,
      excluded_feature_ids: value.excludedFeatureIds,
      force_create: value.forceCreate,
    },
  };
}

/**
 * The moment id arrives as a 64-bit integer and must fit a safe number. The revision is turned
 * into text instead and has no such limit.
 */
export const parseCorrectMomentSpeakerRequest = (
  request: CorrectMomentSpeakerRequest,
): SpeakerCorrectionRequest => ({
  moment_id: toSafeInteger(request.momentId, 'moment_id'),
  speaker_id: request.speakerId,
  idempotency_key: request.idempotency?.key ?? '',
  expected_speaker_map_revision: request.expectedSpeakerMapRevision?.toString() ?? '',
  restore_separate_speaker: request.restoreSeparateSpeaker,
  ...parseTarget(request),
});

export function parseSpeakerCorrectionStep(
  step?: SpeakerCorrectionStepMessage,
): SpeakerCorrectionStep {
  // A step that is absent and a step whose state has no word both end in the same error. The
  // caller therefore never sees a step without a state.
  const state = enumWord(SpeakerCorrectionStepState, step?.state);
  if (!state) throw new Error('Speaker correction step is missing');
  return { state, error: mapErrorDetail(step?.error) };
}

/**
 * All four steps are required, so one absent step rejects the correction, even if its status is
 * known. The speaker is optional. The voiceprint is read only if the registration contains one,
 * but its parser receives the whole registration.
 */
export function parseMomentSpeakerCorrection(
  correction: MomentSpeakerCorrectionMessage,
): MomentSpeakerCorrection {
  const { correctionId, request, speaker, registration } = correction;
  const status = enumWord(MomentSpeakerCorrectionStatus, correction.status);
  // Checked before the nested parts are parsed, so a reply without these basics gives this message
  // and not an error about a step or a target.
  if (!status || !correctionId || !request) throw new Error('Speaker correction is incomplete');
  return {
    correction_id: correctionId,
    request: parseCorrectMomentSpeakerRequest(request),
    status,
    speaker: speaker && parseRunSpeaker(speaker),
    speaker_map_revision: String(correction.speakerMapRevision),
    identity_sync: parseSpeakerCorrectionStep(correction.identitySync),
    enrollment: parseSpeakerCorrectionStep(correction.enrollment),
    prior_sample_cleanup: parseSpeakerCorrectionStep(correction.priorSampleCleanup),
    compensation: parseSpeakerCorrectionStep(correction.compensation),
    voiceprint: registration?.voiceprint && parseVoiceprintRegistrationResult(registration),
    updated_at: timestampToIso(correction.updatedAt) ?? '',
  };
}
