import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import type { VoiceprintRecorderProps } from '../recorder/recorderProps.ts';
import { KnownVoices } from './KnownVoices.tsx';
import { SlotChoice } from './SlotChoice.tsx';
import { SlotRecorder } from './SlotRecorder.tsx';
import { isSlotAssessing, isSlotSaved } from './slots.ts';
import { type EnrollmentListeners, useEnrollmentReports } from './useEnrollmentReports.ts';
import { type Enrollment, useEnrollmentSlots } from './useEnrollmentSlots.ts';
import { VoiceprintEnrollmentConfirm } from './VoiceprintEnrollmentConfirm.tsx';
import { VoiceprintSlotProgress } from './VoiceprintSlotProgress.tsx';

export interface EnrollmentSlotsProps
  extends Omit<VoiceprintRecorderProps, 'mergeTarget' | 'replaceTarget'>, EnrollmentListeners {
  /** Key that keeps the stored enrollments of different voices apart. */
  kind: string;
  /** Voiceprint to which the sample is added. Undefined for a new voiceprint. */
  target?: Voiceprint;
  /** Lets the user add the samples to an existing voiceprint. */
  targetChoice: { isChosen: boolean; choose: (featureId: string) => void; forget: () => void };
  /** An existing sample, for example from a moment. Replaces one recording, unless `captureOnly` is set. */
  initialSample?: VoiceprintEnrollmentInput;
  /** Set if the user must record every sample. */
  captureOnly?: boolean;
}

/** Says that the service is working. `VoiceprintSlotProgress` already shows the samples that are being assessed. */
function ServiceNote({ flow, awaitsReadySample }: Enrollment) {
  const { t } = useTranslation();
  if (flow?.slots.some(isSlotAssessing)) return null;
  return (
    <output className="flex items-center gap-3 text-sm text-muted">
      <Spinner size={16} />
      {t(awaitsReadySample ? 'voiceprintEnrollment.assessing' : 'voiceprintEnrollment.finish')}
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
  ...recorder
}: EnrollmentSlotsProps) {
  const { t } = useTranslation();
  const enrollment = useEnrollmentSlots({
    kind,
    targetFeatureId: target?.feature_id ?? '',
    readySample: captureOnly ? undefined : initialSample,
  });
  const { flow, error, busy, step, slot, slotNumbers } = enrollment;
  useEnrollmentReports(enrollment, { ...recorder, onFlowCompleted }, targetChoice.forget);

  /** Ignores a failure here, because `useEnrollmentReports` reports it. */
  const cancelAnd = (goOn: () => void) => void enrollment.cancel().then(goOn, () => {});

  if (step === 'loading') return <output className="text-muted">{t('common.loading')}</output>;
  const slots = flow?.slots ?? [];
  // After the last step, the page that has opened this form is informed, and nothing more can be recorded.
  const isServiceWorking = step === 'wait' || step === 'done';
  const disabled = busy || isServiceWorking;
  /** A user who has chosen an existing voiceprint can go back to creating a new voiceprint. */
  const canCancel = step !== 'done' && (flow !== undefined || targetChoice.isChosen);
  return (
    <div className="grid gap-5">
      {!target && (
        <SlotChoice
          numbers={slotNumbers}
          slots={slots}
          chosen={slot}
          onChoose={enrollment.chooseSlot}
          disabled={disabled}
        />
      )}
      {recorder.onboarding && step !== 'confirm' && slots.some(isSlotSaved) && (
        <p className="text-sm text-muted">{t('onboard.voiceGoesOn')}</p>
      )}
      {isServiceWorking && <ServiceNote {...enrollment} />}
      {!isServiceWorking && slot && (
        <SlotRecorder
          {...recorder}
          enrollment={enrollment}
          slot={slot}
          target={target}
          relationId={initialSample?.link_relation_id}
        />
      )}
      <VoiceprintSlotProgress slots={slots} total={slotNumbers.length} />
      {!target && (
        <KnownVoices
          slots={slots}
          disabled={disabled}
          onChoose={(featureId) => cancelAnd(() => targetChoice.choose(featureId))}
        />
      )}
      {!isServiceWorking && flow?.registrationFailed && (
        <ErrorNotice message={t('common.saveFailed')} />
      )}
      {step === 'confirm' && (
        <VoiceprintEnrollmentConfirm enrollment={enrollment} formId={recorder.submitFormId} />
      )}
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
