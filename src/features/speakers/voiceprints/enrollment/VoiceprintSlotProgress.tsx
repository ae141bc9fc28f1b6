/*
 * Lists the samples that the enrollment already has, each with an icon, a state and the problems
 * that the service has found. The state comes from the predicates in `slots.ts`, and the problems
 * come from the assessment's reason codes, which are translated here. A sample can be saved and
 * still show problems, because both are worked out separately.
 */
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { CircleAlertIcon, CircleCheckIcon } from '#ui/icons/icons.ts';
import type { VoiceprintEnrollmentSlot } from './flow.ts';
import { isSlotAssessing, isSlotSaved } from './slots.ts';

/** Texts for the codes with which the service describes problems of a sample. */
const texts: Record<string, TextKey | undefined> = {
  audio_empty_silent_or_too_short: 'voiceprintEnrollment.audio_empty_silent_or_too_short',
  short_effective_speech: 'voiceprintEnrollment.short_effective_speech',
  low_speech_ratio: 'voiceprintEnrollment.low_speech_ratio',
  possible_clipping: 'voiceprintEnrollment.possible_clipping',
  identity_or_recording_condition_difference:
    'voiceprintEnrollment.identity_or_recording_condition_difference',
  possible_existing_identity: 'voiceprintEnrollment.possible_existing_identity',
  reference_changed_during_assessment: 'voiceprintEnrollment.reference_changed_during_assessment',
  compatible_reference_set_incomplete: 'voiceprintEnrollment.compatible_reference_set_incomplete',
};
/**
 * These codes must be removed before the lookup in `texts`. They have no text there, so they would
 * otherwise appear as the general warning.
 */
const hiddenReasons = ['reference_sparse', 'reference_inconsistent'];

/**
 * A code without a text becomes the general warning, so a code that the service adds later is
 * still noticed. For example, low_speech_ratio, reference_sparse and an unknown code give two
 * texts: the one for low_speech_ratio and the warning.
 */
const reasonTexts = (reasons: readonly string[]): TextKey[] =>
  reasons
    .filter((reason) => !hiddenReasons.includes(reason))
    .map((reason) => texts[reason] ?? 'voiceprintEnrollment.warning');

interface VoiceprintSlotProgressProps {
  slots: readonly VoiceprintEnrollmentSlot[];
  /** Number of samples that the voiceprint needs. */
  total: number;
}

/** Shows the service's assessment of each sample. */
export function VoiceprintSlotProgress({ slots, total }: VoiceprintSlotProgressProps) {
  const { t } = useTranslation();

  function stateOf(slot: VoiceprintEnrollmentSlot) {
    if (isSlotSaved(slot))
      return {
        icon: <CircleCheckIcon size={16} className="text-success" />,
        text: t('voiceprintEnrollment.saved'),
      };
    if (isSlotAssessing(slot))
      return { icon: <Spinner size={16} />, text: t('voiceprintEnrollment.assessing') };
    // Everything that is neither saved nor being assessed ends here, for example a silent sample
    // that the service has rejected.
    return {
      icon: <CircleAlertIcon size={16} className="text-warn" />,
      text: t('voiceprintEnrollment.renew'),
    };
  }

  // Before the first sample there is no list, rather than an empty one.
  if (slots.length === 0) return null;
  return (
    <ul className="grid gap-3 text-sm">
      {slots.map((each) => {
        const { slot, assessment } = each;
        const { icon, text } = stateOf(each);
        return (
          <li key={slot} className="grid grid-cols-[auto_1fr] items-start gap-x-2 gap-y-1">
            <span className="flex h-[1.55em] items-center">{icon}</span>
            <span>
              {t('voiceprintEnrollment.step', { slot, total })}: {text}
            </span>
            {assessment && (
              <ul className="col-start-2 list-disc pl-4 text-muted empty:hidden">
                {reasonTexts(assessment.reasons).map((key) => (
                  <li key={key}>{t(key)}</li>
                ))}
                {assessment.duplicateFeatureIds.length > 0 && (
                  <li>{t('voiceprintEnrollment.duplicate')}</li>
                )}
              </ul>
            )}
          </li>
        );
      })}
    </ul>
  );
}
