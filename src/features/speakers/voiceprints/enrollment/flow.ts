import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import type {
  VoiceprintEnrollmentAssessment as VoiceprintEnrollmentAssessmentMessage,
  VoiceprintEnrollmentFlow as VoiceprintEnrollmentFlowMessage,
} from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import {
  parseVoiceprintRegistrationResult,
  type VoiceprintRegistrationResult,
} from '#models/speakers/voiceprintRegistration.ts';
import { timeOnDevice } from '#transport/calls/replyChecks.ts';
import type { HttpAnswer } from '#transport/http/httpRequest.ts';

const states = ['collecting', 'committing', 'completed', 'cancelled'] as const;
const actions = ['pass', 'confirm', 'reject', 'reevaluate'] as const;

/** What the service thinks of a sample, for a while. */
export interface VoiceprintEnrollmentAssessment {
  id: string;
  /** "confirm": it will do if the user says that it is this person's voice. */
  action: (typeof actions)[number];
  /** Codes of what may be wrong with it. */
  reasons: string[];
  /** Voiceprints that sound alike. */
  duplicateFeatureIds: string[];
  /** In milliseconds, by the clock of this device, which may be wrong. */
  expiresAt: number;
}

export interface VoiceprintEnrollmentSlot {
  /** Counted from 1. */
  slot: number;
  /** Of the job that assesses the sample. */
  status: DurableJobStatus;
  assessment?: VoiceprintEnrollmentAssessment;
}

/** The making of a voiceprint, sample by sample. */
export interface VoiceprintEnrollmentFlow {
  id: string;
  state: (typeof states)[number];
  /** Decimal text. */
  revision: string;
  /** The voiceprint that gets the sample; empty for a new one. */
  targetFeatureId: string;
  displayName: string;
  subject?: 'self' | 'other';
  /** Of the samples that were sent. */
  slots: VoiceprintEnrollmentSlot[];
  /** All samples were good, but no voiceprint came of them: the user can try once more. */
  registrationFailed: boolean;
  result?: VoiceprintRegistrationResult;
}

function parseAssessment(
  assessment: VoiceprintEnrollmentAssessmentMessage,
  answer: Pick<HttpAnswer, 'headers'>,
): VoiceprintEnrollmentAssessment {
  const action = actions.find((each) => each === assessment.action);
  const expiresAt = timeOnDevice(assessment.expiresAt, answer);
  if (!assessment.assessmentId || !action || !expiresAt)
    throw new Error('Invalid enrollment assessment');
  const { assessmentId: id, reasons, duplicateFeatureIds } = assessment;
  return { id, action, reasons, duplicateFeatureIds, expiresAt: Date.parse(expiresAt) };
}

export function parseVoiceprintEnrollmentFlow(
  flow: VoiceprintEnrollmentFlowMessage,
  answer: Pick<HttpAnswer, 'headers'>,
): VoiceprintEnrollmentFlow {
  const state = states.find((each) => each === flow.state);
  if (!flow.flowId || flow.revision <= 0n || !state) throw new Error('Invalid enrollment flow');
  const slots = flow.slots.map(({ slot, status, assessment }) => ({
    slot,
    status,
    assessment: assessment && parseAssessment(assessment, answer),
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
