import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';
import { requiredSlots } from './slots.ts';
import { useVoiceprintEnrollmentFlow } from './useVoiceprintEnrollmentFlow.ts';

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
  const { flow, loading, error } = enrollment;
  const [slot, chooseSlot] = useState(1);
  const numbers = requiredSlots(targetFeatureId);

  /** A failure is found in the enrollment. */
  async function assess(sample: VoiceprintEnrollmentInput, number: number): Promise<void> {
    try {
      const { slots = [] } = (await enrollment.assess(sample, number)) ?? {};
      const next = numbers.find((each) => !slots.some((taken) => taken.slot === each));
      if (next) chooseSlot(next);
    } catch {
      // Whoever recorded the sample still has it, for another try.
    }
  }

  /** It was recorded like a meeting, and so stands for the sample of one. */
  const readySlot = targetFeatureId ? 1 : 2;

  async function assessReady(latest?: VoiceprintEnrollmentFlow): Promise<void> {
    const isTaken = latest?.slots.some((each) => each.slot === readySlot);
    if (readySample && latest?.state !== 'completed' && !isTaken)
      await assess(readySample, readySlot);
  }

  const hasBegun = useRef(false);
  const begin = useEffectEvent(() => {
    if (loading || error !== undefined || hasBegun.current) return;
    hasBegun.current = true;
    void assessReady(flow);
  });
  useEffect(() => begin(), [loading]);

  return {
    ...enrollment,
    assess,
    slot,
    chooseSlot,
    numbers,
    async retry(): Promise<void> {
      try {
        await assessReady(await enrollment.retry());
      } catch {
        // It is found in the enrollment.
      }
    },
  };
}
