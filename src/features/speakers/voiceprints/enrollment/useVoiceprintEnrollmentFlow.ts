import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import { createEnrollmentFlow } from './enrollmentFlow.ts';
import { isFlowProcessing } from './slots.ts';

/** In milliseconds. */
const pollDelay = 1200;

/** The enrollment of one voice, which the component follows as long as the service is at work. */
export function useVoiceprintEnrollmentFlow(targetFeatureId: string, kind: string) {
  const { store, load, ...actions } = useMemo(
    () => createEnrollmentFlow(kind, targetFeatureId),
    [kind, targetFeatureId],
  );
  const state = useStore(store);
  const { flow, busy, error } = state;

  useEffect(load, [load]);

  useEffect(() => {
    if (!flow || !isFlowProcessing(flow) || busy || error !== undefined) return undefined;
    const timer = setTimeout(load, pollDelay);
    return () => clearTimeout(timer);
  }, [flow, busy, error, load]);

  return { ...state, ...actions };
}
