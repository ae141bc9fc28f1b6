/*
 * Settles which voiceprint the samples go to before any recording starts. The page can pass a
 * voiceprint as a prop, or `useEnrollmentTarget` can supply one. The result goes to
 * `EnrollmentSlots`, together with the means to change the choice.
 */
import { useTranslation } from '#i18n/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { VoiceprintRecorderProps } from '../recorder/recorderProps.ts';
import { EnrollmentSlots, type EnrollmentSlotsProps } from './EnrollmentSlots.tsx';
import { enrollmentKind } from './flowRecord.ts';
import { useEnrollmentTarget } from './useEnrollmentTarget.ts';

export type AssessedVoiceprintRecorderProps = VoiceprintRecorderProps &
  Pick<EnrollmentSlotsProps, 'initialSample' | 'captureOnly' | 'onFlowCompleted'>;

/** Creates a voiceprint from several recorded samples, each of which the service assesses. */
export function AssessedVoiceprintRecorder({
  mergeTarget,
  replaceTarget,
  ...recorder
}: AssessedVoiceprintRecorderProps) {
  const { t } = useTranslation();
  const given = replaceTarget ?? mergeTarget;
  const kind = enrollmentKind(recorder.initialSample, recorder.defaultSubject);
  const chosen = useEnrollmentTarget(kind, given === undefined);
  // The error is tested before `loading`, so a failure shows the retry view even while `loading`
  // is set.
  if (chosen.error !== undefined)
    return <LoadFailedView variant="inline" cause={chosen.error} onRetry={chosen.reload} />;
  if (chosen.loading) return <output className="text-muted">{t('common.loading')}</output>;
  // Undefined on both sides means a new voiceprint.
  const target = chosen.value ?? given;
  // The `key` makes React mount the slots afresh when the voiceprint changes.
  return (
    <EnrollmentSlots
      {...recorder}
      key={target?.feature_id}
      kind={kind}
      target={target}
      targetChoice={chosen}
    />
  );
}
