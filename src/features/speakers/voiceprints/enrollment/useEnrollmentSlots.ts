import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { useNow } from '#ui/environment/useNow.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { createEnrollmentFlow } from './enrollmentFlow.ts';
import {
  enrollmentStep,
  isFlowProcessing,
  isSlotAssessing,
  isSlotSaved,
  requiredSlots,
  withoutExpired,
} from './slots.ts';

const pollDelayMs = 1200;

/** Returns the enrollment of a voice, and polls its state while the service is working. */
function useVoiceprintEnrollmentFlow(targetFeatureId: string, kind: string) {
  const { store, load, ...actions } = useMemo(
    () => createEnrollmentFlow(kind, targetFeatureId),
    [kind, targetFeatureId],
  );
  const state = useStore(store);
  const { flow, busy, error } = state;

  useEffect(load, [load]);

  useEffect(() => {
    if (!flow || !isFlowProcessing(flow) || busy || error !== undefined) return undefined;
    const timer = setTimeout(load, pollDelayMs);
    return () => clearTimeout(timer);
  }, [flow, busy, error, load]);

  return { ...state, ...actions };
}

/** Sends an existing sample in place of one recording, unless `drop` is called first. A retry sends it again. */
function useReadySample(
  { flow, loading, busy, error, assess }: ReturnType<typeof useVoiceprintEnrollmentFlow>,
  slot: number,
  sample?: VoiceprintEnrollmentInput,
) {
  const [isDropped, setDropped] = useState(false);
  const isAwaited =
    sample !== undefined &&
    !isDropped &&
    error === undefined &&
    flow?.state !== 'completed' &&
    !flow?.slots.some((each) => each.slot === slot);
  const isDue = isAwaited && !loading && !busy;
  const send = useEffectEvent(() => {
    if (isDue) assess(sample, slot).catch(() => {});
  });
  useEffect(() => send(), [isDue]);
  return { isAwaited, drop: () => setDropped(true) };
}

interface EnrollmentSlotsOptions {
  /** Key that keeps the stored enrollments of different voices apart. */
  kind: string;
  /** Id of the voiceprint to which the sample is added. Empty for a new voiceprint. */
  targetFeatureId: string;
  /** Existing sample, for example from a moment, that replaces one recording. */
  readySample?: VoiceprintEnrollmentInput;
}

/** Manages an enrollment whose samples are recorded one after another. */
export function useEnrollmentSlots({ kind, targetFeatureId, readySample }: EnrollmentSlotsOptions) {
  const enrollment = useVoiceprintEnrollmentFlow(targetFeatureId, kind);
  // The existing sample comes from a meeting. In a new voiceprint, the second sample should sound like a meeting.
  const readySlot = targetFeatureId ? 1 : 2;
  const { isAwaited: awaitsReadySample, drop: dropReadySample } = useReadySample(
    enrollment,
    readySlot,
    readySample,
  );
  const now = useNow(1000);
  const flow = enrollment.flow && withoutExpired(enrollment.flow, now);
  const [chosen, chooseSlot] = useState<number>();
  /** Revision that the user has confirmed. A newer revision needs a new confirmation. */
  const [confirmed, setConfirmed] = useState<string>();
  const slotNumbers = requiredSlots(targetFeatureId);
  const isOpen = (number: number) => {
    const sent = flow?.slots.find((each) => each.slot === number);
    return !sent || (!isSlotAssessing(sent) && !isSlotSaved(sent));
  };

  /** Sends a sample. An error is stored in the enrollment, not thrown. */
  async function assess(sample: VoiceprintEnrollmentInput, number: number): Promise<void> {
    dropReadySample();
    try {
      await enrollment.assess(sample, number);
      chooseSlot(undefined);
    } catch {
      // The recorder still has the sample, so the user can send it again.
    }
  }

  async function cancel(): Promise<void> {
    dropReadySample();
    await enrollment.cancel();
  }

  return {
    ...enrollment,
    flow,
    step: enrollmentStep({ flow, loading: enrollment.loading, awaitsReadySample }),
    isConfirmed: confirmed !== undefined && confirmed === flow?.revision,
    confirm: (isTrue: boolean) => setConfirmed(isTrue ? flow?.revision : undefined),
    awaitsReadySample,
    assess,
    cancel,
    slotNumbers,
    /** Number of the next sample to record: the user's choice, or the first sample that is missing or has expired. */
    slot: chosen ?? slotNumbers.find(isOpen),
    chooseSlot,
  };
}

export type Enrollment = ReturnType<typeof useEnrollmentSlots>;
