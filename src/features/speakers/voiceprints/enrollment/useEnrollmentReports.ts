/*
 * Passes what happens in an enrollment on to the user and to the surrounding page. Three effects
 * watch the error, the completion and the progress. Each calls an effect event, which sees the
 * newest props and callbacks without making them dependencies, so a new callback alone doesn't
 * cause another report.
 */
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { trackVoiceprintHistory } from '../historyStore.ts';
import type { VoiceprintRecorderProps } from '../recorder/recorderProps.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';
import type { Enrollment } from './useEnrollmentSlots.ts';

export interface EnrollmentListeners extends Pick<
  VoiceprintRecorderProps,
  'onRegistered' | 'onNavigationChange'
> {
  /** Receives the completed enrollment. If undefined, the stored enrollment is removed at the end. */
  onFlowCompleted?: (flow: VoiceprintEnrollmentFlow) => void;
}

/** Reports the errors, the progress and the result of an enrollment. */
export function useEnrollmentReports(
  { flow, error, busy, step, isConfirmed, consumeCompleted }: Enrollment,
  { onRegistered, onNavigationChange, onFlowCompleted }: EnrollmentListeners,
  forgetTarget: () => void,
): void {
  const { t } = useTranslation();
  const report = useErrorToast();
  const reportFailure = useEffectEvent(() => {
    if (error !== undefined) report(error, { fallback: t('common.saveFailed') });
  });
  useEffect(() => reportFailure(), [error]);

  const reportResult = useEffectEvent(() => {
    // Step "done" requires a completed flow, and the parser rejects a completed flow without a
    // result, so both values are set here.
    const result = flow!.result!;
    trackVoiceprintHistory(result.history_reconciliation);
    onRegistered(result);
    // With this listener, the stored enrollment and target stay in place, and the listener takes
    // over from here.
    if (onFlowCompleted) return onFlowCompleted(flow!);
    consumeCompleted();
    forgetTarget();
  });
  const isDone = step === 'done';
  // Depends on the boolean and not on `flow`, so a reloaded copy of the same completed enrollment
  // isn't reported twice.
  useEffect(() => {
    if (isDone) reportResult();
  }, [isDone]);

  // While a sample is being recorded, its recorder reports the progress.
  const isRecording = step === 'record';
  const isWaiting = busy || step !== 'confirm';
  // At step "confirm" with no request running, the page gets `busy: false`, but `ready` stays
  // false until the user has confirmed the current revision.
  const ready = isConfirmed && !isWaiting;
  const reportProgress = useEffectEvent(() => {
    if (!isRecording) onNavigationChange?.({ phase: 'recorded', busy: isWaiting, ready });
  });
  useEffect(() => reportProgress(), [isRecording, isWaiting, ready]);
}
