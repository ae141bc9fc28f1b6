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

/** The enrollment of one voice, which the component follows as long as the service is at work. */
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

interface EnrollmentSlotsOptions {
  /** Keeps enrollments of different voices apart. */
  kind: string;
  /** The voiceprint that gets the sample; empty for a new one. */
  targetFeatureId: string;
  /** A sample that needs no recording. */
  readySample?: VoiceprintEnrollmentInput;
}

/** An enrollment whose samples are taken one after the other. */
export function useEnrollmentSlots({ kind, targetFeatureId, readySample }: EnrollmentSlotsOptions) {
  const enrollment = useVoiceprintEnrollmentFlow(targetFeatureId, kind);
  const { loading, busy, error } = enrollment;
  const now = useNow(1000);
  const flow = enrollment.flow && withoutExpired(enrollment.flow, now);
  const [chosen, chooseSlot] = useState<number>();
  /** The user has gone on without the ready sample, or does not want it. */
  const [isReadySampleLeft, leaveReadySample] = useState(false);
  /** The revision that the user has confirmed: a later one they have not seen. */
  const [confirmed, setConfirmed] = useState<string>();
  const numbers = requiredSlots(targetFeatureId);
  const isOpen = (number: number) => {
    const sent = flow?.slots.find((each) => each.slot === number);
    return !sent || (!isSlotAssessing(sent) && !isSlotSaved(sent));
  };

  /** A failure is found in the enrollment. */
  async function assess(sample: VoiceprintEnrollmentInput, number: number): Promise<void> {
    leaveReadySample(true);
    try {
      await enrollment.assess(sample, number);
      chooseSlot(undefined);
    } catch {
      // Whoever recorded the sample still has it, for another try.
    }
  }

  async function cancel(): Promise<void> {
    leaveReadySample(true);
    await enrollment.cancel();
  }

  /** It was recorded like a meeting, and so stands for the sample of one. */
  const readySlot = targetFeatureId ? 1 : 2;
  const awaitsReadySample =
    readySample !== undefined &&
    !isReadySampleLeft &&
    error === undefined &&
    flow?.state !== 'completed' &&
    !flow?.slots.some((taken) => taken.slot === readySlot);
  const isReadySampleDue = awaitsReadySample && !loading && !busy;
  const assessReadySample = useEffectEvent(() => {
    if (isReadySampleDue) enrollment.assess(readySample, readySlot).catch(() => {});
  });
  useEffect(() => assessReadySample(), [isReadySampleDue]);

  return {
    ...enrollment,
    flow,
    step: enrollmentStep({ flow, loading, awaitsReadySample }),
    isConfirmed: confirmed !== undefined && confirmed === flow?.revision,
    confirm: (isTrue: boolean) => setConfirmed(isTrue ? flow?.revision : undefined),
    awaitsReadySample,
    assess,
    cancel,
    numbers,
    /** To be recorded next: the one that the user wants, else the first that is missing or no longer holds. */
    slot: chosen ?? numbers.find(isOpen),
    chooseSlot,
  };
}

export type Enrollment = ReturnType<typeof useEnrollmentSlots>;
