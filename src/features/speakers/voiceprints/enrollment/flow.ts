import {
  parseVoiceprintRegistrationResult,
  type VoiceprintRegistrationResult,
} from '#models/speakers/voiceprintRegistration.ts';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import type {
  VoiceprintEnrollmentAssessment as VoiceprintEnrollmentAssessmentMessage,
  VoiceprintEnrollmentFlow as VoiceprintEnrollmentFlowMessage,
} from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import { timeOnDevice } from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';

const states = ['collecting', 'committing', 'completed', 'cancelled'] as const;
const actions = ['pass', 'confirm', 'reject', 'reevaluate'] as const;

/** The service's assessment of a sample, which is valid until `expiresAt`. */
export interface VoiceprintEnrollmentAssessment {
  id: string;
  /** "confirm" means that the service accepts the sample if the user confirms whose voice it is. */
  action: (typeof actions)[number];
  /** Codes of possible problems. */
  reasons: string[];
  /** Ids of existing voiceprints that sound similar. */
  duplicateFeatureIds: string[];
  /** In milliseconds since the epoch, by the clock of this device. */
  expiresAt: number;
}

export interface VoiceprintEnrollmentSlot {
  /** Number of the sample, beginning with 1. */
  slot: number;
  /** Status of the job that assesses the sample. */
  status: DurableJobStatus;
  assessment?: VoiceprintEnrollmentAssessment;
}

/** Enrollment of a voice: the process that creates a voiceprint from one or more samples. */
export interface VoiceprintEnrollmentFlow {
  id: string;
  state: (typeof states)[number];
  /** Decimal number as a string. */
  revision: string;
  /** Id of the voiceprint to which the sample is added. Empty for a new voiceprint. */
  targetFeatureId: string;
  displayName: string;
  subject?: 'self' | 'other';
  /** The samples that have been sent so far. */
  slots: VoiceprintEnrollmentSlot[];
  /** Set if all samples were accepted, but the voiceprint couldn't be created. The user can try again. */
  registrationFailed: boolean;
  result?: VoiceprintRegistrationResult;
}

function parseAssessment(
  assessment: VoiceprintEnrollmentAssessmentMessage,
  response: Pick<HttpResponse, 'headers'>,
): VoiceprintEnrollmentAssessment {
  const action = actions.find((each) => each === assessment.action);
  const expiresAt = timeOnDevice(assessment.expiresAt, response);
  if (!assessment.assessmentId || !action || !expiresAt)
    throw new Error('Invalid enrollment assessment');
  const { assessmentId: id, reasons, duplicateFeatureIds } = assessment;
  return { id, action, reasons, duplicateFeatureIds, expiresAt: Date.parse(expiresAt) };
}

export function parseVoiceprintEnrollmentFlow(
  flow: VoiceprintEnrollmentFlowMessage,
  response: Pick<HttpResponse, 'headers'>,
): VoiceprintEnrollmentFlow {
  const state = states.find((each) => each === flow.state);
  if (!flow.flowId || flow.revision <= 0n || !state) throw new Error('Invalid enrollment flow');
  const slots = flow.slots.map(({ slot, status, assessment }) => ({
    slot,
    status,
    assessment: assessment && parseAssessment(assessment, response),
  }));
  const job = flow.registrationJob;
  const registration = job?.result.case === 'register' ? job.result.value : undefined;
  if (state === 'completed' && !registration)
    throw new Error('Completed enrollment missing result');
  const subject = speakerSubjectName(flow.subject);
  return {
    id: flow.flowId,
    state,
    revision: flow.revision.toString(),
    targetFeatureId: flow.targetFeatureId,
    displayName: flow.displayName,
    subject: subject === 'unspecified' ? undefined : subject,
    slots,
    registrationFailed: job?.status === DurableJobStatus.FAILED,
    result: registration && parseVoiceprintRegistrationResult(registration),
  };
}
