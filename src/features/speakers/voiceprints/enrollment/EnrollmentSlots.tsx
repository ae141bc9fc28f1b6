import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { trackVoiceprintHistory } from '../historyStore.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { DirectVoiceprintRecorder } from '../recorder/DirectVoiceprintRecorder.tsx';
import type { VoiceprintRecorderProps } from '../recorder/recorderProps.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';
import { KnownVoices } from './KnownVoices.tsx';
import { SlotChoice } from './SlotChoice.tsx';
import { isSlotAssessing, isSlotSaved } from './slots.ts';
import { type Enrollment, useEnrollmentSlots } from './useEnrollmentSlots.ts';
import { VoiceprintEnrollmentConfirm } from './VoiceprintEnrollmentConfirm.tsx';
import { VoiceprintSlotProgress } from './VoiceprintSlotProgress.tsx';

export interface EnrollmentSlotsProps extends Omit<
  VoiceprintRecorderProps,
  'mergeTarget' | 'replaceTarget'
> {
  /** Key that keeps the stored enrollments of different voices apart. */
  kind: string;
  /** Voiceprint to which the sample is added. Undefined for a new voiceprint. */
  target?: Voiceprint;
  /** Lets the user add the samples to an existing voiceprint. */
  targetChoice: { isChosen: boolean; choose: (featureId: string) => void; forget: () => void };
  initialSample?: VoiceprintEnrollmentInput;
  /** Set if the user must record every sample, even if there is an `initialSample`. */
  captureOnly?: boolean;
  /** Receives the completed enrollment. If undefined, the stored enrollment is removed at the end. */
  onFlowCompleted?: (flow: VoiceprintEnrollmentFlow) => void;
}

/** Each sample of a new voiceprint has its own instruction, so that the samples cover different situations. */
const instructions = [
  'voiceprintEnrollment.near',
  'voiceprintEnrollment.meeting',
  'voiceprintEnrollment.natural',
] as const;

type Listeners = Pick<
  EnrollmentSlotsProps,
  'targetChoice' | 'onFlowCompleted' | 'onRegistered' | 'onNavigationChange'
>;

/** Reports the errors, the progress and the result of an enrollment. */
function useEnrollmentReports(
  { flow, error, busy, step, isConfirmed, consumeCompleted }: Enrollment,
  { targetChoice, onFlowCompleted, onRegistered, onNavigationChange }: Listeners,
): void {
  const { t } = useTranslation();
  const report = useErrorToast();
  const reportFailure = useEffectEvent(() => {
    if (error !== undefined) report(error, { fallback: t('common.saveFailed') });
  });
  useEffect(() => reportFailure(), [error]);

  const reportResult = useEffectEvent(() => {
    const result = flow!.result!;
    trackVoiceprintHistory(result.history_reconciliation);
    onRegistered(result);
    if (onFlowCompleted) return onFlowCompleted(flow!);
    consumeCompleted();
    targetChoice.forget();
  });
  const isDone = step === 'done';
  useEffect(() => {
    if (isDone) reportResult();
  }, [isDone]);

  // While a sample is being recorded, its recorder reports the progress.
  const isRecording = step === 'record';
  const isWaiting = busy || step !== 'confirm';
  const ready = isConfirmed && !isWaiting;
  const reportProgress = useEffectEvent(() => {
    if (!isRecording) onNavigationChange?.({ phase: 'recorded', busy: isWaiting, ready });
  });
  useEffect(() => reportProgress(), [isRecording, isWaiting, ready]);
}

function ServiceAtWork({ enrollment }: { enrollment: Enrollment }) {
  const { t } = useTranslation();
  const isAssessing = enrollment.awaitsReadySample;
  return (
    <output className="flex items-center gap-3 text-sm text-muted">
      <Spinner size={16} />
      {t(isAssessing ? 'voiceprintEnrollment.assessing' : 'voiceprintEnrollment.finish')}
    </output>
  );
}

/** Records the samples of a voiceprint, and creates the voiceprint once the service has accepted all samples. */
export function EnrollmentSlots({
  kind,
  target,
  targetChoice,
  initialSample,
  captureOnly = false,
  onFlowCompleted,
  onRegistered,
  onNavigationChange,
  submitFormId,
  ...recorder
}: EnrollmentSlotsProps) {
  const { t } = useTranslation();
  const enrollment = useEnrollmentSlots({
    kind,
    targetFeatureId: target?.feature_id ?? '',
    readySample: captureOnly ? undefined : initialSample,
  });
  const { flow, error, busy, step, slot, numbers, cancel } = enrollment;
  useEnrollmentReports(enrollment, {
    targetChoice,
    onFlowCompleted,
    onRegistered,
    onNavigationChange,
  });

  /** Ignores a failure here, because `useEnrollmentReports` reports it. */
  const cancelAnd = (goOn: () => void) => void cancel().then(goOn, () => {});

  if (step === 'loading') return <output className="text-muted">{t('common.loading')}</output>;
  const slots = flow?.slots ?? [];
  const isOurTurn = step === 'record' || step === 'confirm';
  const isReady = step === 'confirm';
  /** A user who has chosen an existing voiceprint can go back to creating a new voiceprint. */
  const canCancel = step !== 'done' && (flow !== undefined || targetChoice.isChosen);
  const instruction = target ? 'voiceprintEnrollment.append' : instructions[(slot ?? 1) - 1]!;
  const isFree = instruction === 'voiceprintEnrollment.natural';
  return (
    <div className="grid gap-5">
      {!target && (
        <SlotChoice
          numbers={numbers}
          slots={slots}
          chosen={slot}
          onChoose={enrollment.chooseSlot}
          disabled={busy || !isOurTurn}
        />
      )}
      {recorder.onboarding && !isReady && slots.some((each) => isSlotSaved(each)) && (
        <p className="text-sm text-muted">{t('onboard.voiceGoesOn')}</p>
      )}
      {slot && !isFree && isOurTurn && (
        <p className="text-sm text-muted">
          {t(instruction)} {target && t('voiceprintEnrollment.retain')}
        </p>
      )}
      {!isOurTurn && !slots.some(isSlotAssessing) && <ServiceAtWork enrollment={enrollment} />}
      {slot && isOurTurn && (
        <DirectVoiceprintRecorder
          {...recorder}
          // Reset the recorder for each sample, and if a sample must be recorded again.
          key={`${slot} ${slots.find((each) => each.slot === slot)?.assessment?.id}`}
          mergeTarget={target}
          defaultDisplayName={flow?.displayName || recorder.defaultDisplayName}
          defaultSubject={flow ? (flow.subject ?? 'other') : recorder.defaultSubject}
          identityLocked={flow !== undefined || recorder.identityLocked}
          subjectLocked={flow !== undefined || recorder.subjectLocked}
          samplePrompt={isFree ? t(instruction) : undefined}
          submitFormId={isReady ? undefined : submitFormId}
          onNavigationChange={isReady ? undefined : onNavigationChange}
          onRegistered={onRegistered}
          onSample={(sample) => {
            const link_relation_id = initialSample?.link_relation_id;
            return enrollment.assess({ ...sample, link_relation_id }, slot);
          }}
        />
      )}
      <VoiceprintSlotProgress slots={slots} total={numbers.length} />
      {!target && (
        <KnownVoices
          slots={slots}
          disabled={busy || !isOurTurn}
          onChoose={(featureId) => cancelAnd(() => targetChoice.choose(featureId))}
        />
      )}
      {flow?.registrationFailed && isOurTurn && <ErrorNotice message={t('common.saveFailed')} />}
      {isReady && <VoiceprintEnrollmentConfirm enrollment={enrollment} formId={submitFormId} />}
      <div className="flex flex-wrap gap-2 empty:hidden">
        {error !== undefined && (
          <Button
            variant="secondary"
            loading={busy}
            onClick={() => void enrollment.retry().catch(() => {})}
          >
            {t('voiceprintEnrollment.retry')}
          </Button>
        )}
        {canCancel && (
          <Button variant="link" disabled={busy} onClick={() => cancelAnd(targetChoice.forget)}>
            {t('voiceprintEnrollment.cancel')}
          </Button>
        )}
      </div>
    </div>
  );
}
