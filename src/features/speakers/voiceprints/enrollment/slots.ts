import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import type { VoiceprintEnrollmentFlow, VoiceprintEnrollmentSlot } from './flow.ts';

/** Returns the numbers of the required samples: three for a new voiceprint, and one for an existing voiceprint. */
export const requiredSlots = (targetFeatureId = ''): number[] =>
  targetFeatureId ? [1] : [1, 2, 3];

/** Removes expired assessments. Their samples must be recorded again. */
export const withoutExpired = (
  flow: VoiceprintEnrollmentFlow,
  now: number,
): VoiceprintEnrollmentFlow => ({
  ...flow,
  slots: flow.slots.map((slot) =>
    slot.assessment && slot.assessment.expiresAt <= now ? { ...slot, assessment: undefined } : slot,
  ),
});

/** Whether the service has accepted the sample. */
export const isSlotSaved = ({ status, assessment }: VoiceprintEnrollmentSlot): boolean =>
  status === DurableJobStatus.COMPLETED &&
  (assessment?.action === 'pass' || assessment?.action === 'confirm');

export const isSlotAssessing = ({ status }: VoiceprintEnrollmentSlot): boolean =>
  status === DurableJobStatus.QUEUED || status === DurableJobStatus.RUNNING;

/** Whether the service is working, so that the user must wait. */
export const isFlowProcessing = ({ state, slots }: VoiceprintEnrollmentFlow): boolean =>
  state === 'committing' || (state === 'collecting' && slots.some(isSlotAssessing));

export const isFlowReadyToCommit = ({
  state,
  targetFeatureId,
  slots,
}: VoiceprintEnrollmentFlow): boolean =>
  state === 'collecting' &&
  requiredSlots(targetFeatureId).every((number) =>
    slots.some((each) => each.slot === number && isSlotSaved(each)),
  );

/**
 * Next step of an enrollment. With `wait`, the service is working, and with `confirm`, the user must confirm the
 * samples.
 */
export type EnrollmentStep = 'loading' | 'record' | 'wait' | 'confirm' | 'done';

export function enrollmentStep({
  flow,
  loading,
  awaitsReadySample,
}: {
  flow?: VoiceprintEnrollmentFlow;
  loading: boolean;
  awaitsReadySample: boolean;
}): EnrollmentStep {
  if (loading) return 'loading';
  if (flow?.state === 'completed') return 'done';
  if (awaitsReadySample || (flow && isFlowProcessing(flow))) return 'wait';
  return flow && isFlowReadyToCommit(flow) ? 'confirm' : 'record';
}
