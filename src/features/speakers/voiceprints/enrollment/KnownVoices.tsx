/*
 * Collects the ids of similar voiceprints from all assessments, loads these voiceprints and shows
 * a button for each one that is active. A click only passes on the id, and the parent decides what
 * happens to the enrollment.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { voiceprintApi } from '../api.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';

interface KnownVoicesProps {
  slots: VoiceprintEnrollmentFlow['slots'];
  disabled: boolean;
  onChoose: (featureId: string) => void;
}

/** Offers existing voiceprints that sound similar to the samples, so that no person gets a second voiceprint. */
export function KnownVoices({ slots, disabled, onChoose }: KnownVoicesProps) {
  const { t } = useTranslation();
  const ids = [
    ...new Set(slots.flatMap(({ assessment }) => assessment?.duplicateFeatureIds ?? [])),
  ];
  // Sorting gives the same key for the same ids in a different order: both b,a and a,b become
  // "a,b". Without ids, the key is undefined.
  const { value: voiceprints = [] } = useLoaded(ids.sort().join() || undefined, async () => {
    // With `allSettled`, a voiceprint that fails to load is left out, and the others still appear.
    const answers = await Promise.allSettled(ids.map((id) => voiceprintApi.getVoiceprint(id)));
    return answers
      .flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []))
      .filter(({ status }) => status === 'active');
  });
  return voiceprints.map(({ feature_id, display_name }) => (
    <Button
      key={feature_id}
      variant="outline"
      className="justify-self-start"
      disabled={disabled}
      onClick={() => onChoose(feature_id)}
    >
      {t('voiceprintEnrollment.chooseExisting', {
        name: display_name || t('speakerReview.unknown'),
      })}
    </Button>
  ));
}
