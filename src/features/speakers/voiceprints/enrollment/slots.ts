import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import type { VoiceprintEnrollmentFlow, VoiceprintEnrollmentSlot } from './flow.ts';

/** A new voiceprint is made of three samples; an existing one gets one at a time. */
export const requiredSlots = (targetFeatureId = ''): number[] =>
  targetFeatureId ? [1] : [1, 2, 3];

/** What the service thinks of a sample holds for a while only. Then the sample has to be taken anew. */
export const withoutExpired = (
  flow: VoiceprintEnrollmentFlow,
  now: number,
): VoiceprintEnrollmentFlow => ({
  ...flow,
  slots: flow.slots.map((slot) =>
    slot.assessment && slot.assessment.expiresAt <= now ? { ...slot, assessment: undefined } : slot,
  ),
});

/** The sample will do for the voiceprint. */
export const isSlotSaved = ({ status, assessment }: VoiceprintEnrollmentSlot): boolean =>
  status === DurableJobStatus.COMPLETED &&
  (assessment?.action === 'pass' || assessment?.action === 'confirm');

export const isSlotAssessing = ({ status }: VoiceprintEnrollmentSlot): boolean =>
  status === DurableJobStatus.QUEUED || status === DurableJobStatus.RUNNING;

/** The service is at work, and the user waits. */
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

/** What an enrollment needs next: a sample, the word of the service, or that of the user. */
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
