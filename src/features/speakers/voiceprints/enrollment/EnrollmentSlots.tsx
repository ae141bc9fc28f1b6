import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { trackVoiceprintHistory } from '../historyStore.ts';
import type { Voiceprint } from '#records/speakers/voiceprint.ts';
import { DirectVoiceprintRecorder } from '../recorder/DirectVoiceprintRecorder.tsx';
import type { VoiceprintRecorderProps } from '../recorder/recorderProps.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';
import { KnownVoices } from './KnownVoices.tsx';
import { SlotChoice } from './SlotChoice.tsx';
import { isFlowProcessing, isFlowReadyToCommit, isSlotAssessing, isSlotSaved } from './slots.ts';
import { useEnrollmentSlots } from './useEnrollmentSlots.ts';
import { useNow } from '#ui/environment/useNow.ts';
import { VoiceprintEnrollmentConfirm } from './VoiceprintEnrollmentConfirm.tsx';
import { VoiceprintSlotProgress } from './VoiceprintSlotProgress.tsx';

export interface EnrollmentSlotsProps extends Omit<
  VoiceprintRecorderProps,
  'mergeTarget' | 'replaceTarget'
> {
  /** Keeps enrollments of different voices apart. */
  kind: string;
  /** The voiceprint that gets the sample; absent for a new one. */
  target?: Voiceprint;
  /** Remembers that the user would rather add the samples to a voiceprint that is there already. */
  targetChoice: { isChosen: boolean; choose: (featureId: string) => void; forget: () => void };
  initialSample?: VoiceprintEnrollmentInput;
  /** The user records every sample, also where there is one already. */
  captureOnly?: boolean;
  /** Takes the enrollment over. It is then found again when the same voice is enrolled once more. */
  onFlowCompleted?: (flow: VoiceprintEnrollmentFlow) => void;
}

/** Samples of a new voiceprint should differ as recordings do. */
const instructions = [
  'voiceprintEnrollment.near',
  'voiceprintEnrollment.meeting',
  'voiceprintEnrollment.natural',
] as const;

/** Takes the samples of a voiceprint, and makes it when the service is content with all of them. */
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
  const report = useErrorToast();
  const now = useNow();
  const enrollment = useEnrollmentSlots({
    kind,
    targetFeatureId: target?.feature_id ?? '',
    readySample: captureOnly ? undefined : initialSample,
    now,
  });
  const { flow, error, loading, busy, slot, numbers } = enrollment;
  /** The revision that the user has confirmed: a later one they have not seen. */
  const [confirmed, setConfirmed] = useState<string>();

  const slots = flow?.slots ?? [];
  const isCompleted = flow?.state === 'completed';
  const isProcessing =
    isCompleted || enrollment.awaitsReadySample || (flow !== undefined && isFlowProcessing(flow));
  const isReady = flow !== undefined && isFlowReadyToCommit(flow, now);
  const isConfirmed = confirmed !== undefined && confirmed === flow?.revision;
  const isWaiting = busy || isProcessing || loading;
  /** Who has chosen a known voice can come back to a new one. */
  const canCancel = !isCompleted && (flow !== undefined || targetChoice.isChosen);
  const canCommit = isReady && isConfirmed && !isWaiting;

  const tellFailure = useEffectEvent(() => {
    if (error !== undefined) report(error, { fallback: t('common.saveFailed') });
  });
  useEffect(() => tellFailure(), [error]);

  const tellCompleted = useEffectEvent(() => {
    if (!isCompleted) return;
    const result = flow.result!;
    trackVoiceprintHistory(result.history_reconciliation);
    onRegistered(result);
    if (onFlowCompleted) return onFlowCompleted(flow);
    enrollment.consumeCompleted();
    targetChoice.forget();
  });
  useEffect(() => tellCompleted(), [isCompleted]);

  const isOurTurn = !isReady && !isProcessing && !loading;
  const tellProgress = useEffectEvent(() => {
    if (!isOurTurn) onNavigationChange?.({ phase: 'recorded', busy: isWaiting, ready: canCommit });
  });
  useEffect(() => tellProgress(), [isOurTurn, isWaiting, canCommit]);

  async function cancelAnd(goOn: () => void): Promise<void> {
    try {
      await enrollment.cancel();
      goOn();
    } catch {
      // It is told above.
    }
  }

  if (loading) return <output className="text-muted">{t('common.loading')}</output>;
  const instruction = target ? 'voiceprintEnrollment.append' : instructions[(slot ?? 1) - 1]!;
  const isFree = instruction === 'voiceprintEnrollment.natural';
  return (
    <div className="grid gap-5">
      {!target && (
        <SlotChoice
          numbers={numbers}
          slots={slots}
          chosen={slot}
          now={now}
          onChoose={enrollment.chooseSlot}
          disabled={busy || isProcessing}
        />
      )}
      {recorder.onboarding && !isReady && slots.some((each) => isSlotSaved(each, now)) && (
        <p className="text-sm text-muted">{t('onboard.voiceGoesOn')}</p>
      )}
      {slot && !isFree && !isProcessing && (
        <p className="text-sm text-muted">
          {t(instruction)} {target && t('voiceprintEnrollment.retain')}
        </p>
      )}
      {isProcessing && !slots.some(isSlotAssessing) && (
        <output className="flex items-center gap-3 text-sm text-muted">
          <Spinner size={16} />
          {t(
            enrollment.awaitsReadySample
              ? 'voiceprintEnrollment.assessing'
              : 'voiceprintEnrollment.finish',
          )}
        </output>
      )}
      {slot && !isProcessing && (
        <DirectVoiceprintRecorder
          {...recorder}
          // Each sample begins afresh, and so does one that is taken again.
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
      <VoiceprintSlotProgress slots={slots} total={numbers.length} now={now} />
      {!target && (
        <KnownVoices
          slots={slots}
          disabled={busy || isProcessing}
          onChoose={(featureId) => void cancelAnd(() => targetChoice.choose(featureId))}
        />
      )}
      {flow?.registrationFailed && !isProcessing && (
        <ErrorNotice message={t('common.saveFailed')} />
      )}
      {isReady && (
        <VoiceprintEnrollmentConfirm
          confirmed={isConfirmed}
          onConfirmedChange={(isTrue) => setConfirmed(isTrue ? flow.revision : undefined)}
          busy={busy}
          onCommit={() =>
            enrollment.commit().then(
              () => true,
              () => false,
            )
          }
          formId={submitFormId}
        />
      )}
      {(error !== undefined || canCancel) && (
        <div className="flex flex-wrap gap-2">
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
            <Button
              variant="link"
              disabled={busy}
              onClick={() => void cancelAnd(targetChoice.forget)}
            >
              {t('voiceprintEnrollment.cancel')}
            </Button>
          )}
        </div>
      )}
    </div>
  );
}
