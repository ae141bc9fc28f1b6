/*
 * Shows one way of keeping the speaker's voice: a hint, a checkbox that only records the choice,
 * or a button that adds the voiceprint at once. The conditions are checked from top to bottom and
 * the first match hides the rest, so their order matters.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/** Offers to create a voiceprint of the current speaker. */
export function VoiceKeeping({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  if (review.voiceNeedsName)
    return <p className="text-xs text-muted">{t('speakerReview.voiceprintNameRequired')}</p>;
  if (review.canRegisterVoiceprint)
    return (
      <Checkbox
        checked={review.registerVoiceprint}
        disabled={review.saving}
        onChange={review.setRegisterVoiceprint}
      >
        {t('speakerReview.saveVoiceprint')}
      </Checkbox>
    );
  // Without audio there is nothing to offer, so not even the hint about an unusable sample
  // appears.
  if (!review.hasVoiceAudio) return null;
  if (review.voiceprintSampleUnavailable)
    return <p className="text-xs text-muted">{t('speakerReview.voiceprintSampleUnavailable')}</p>;

  // An added voiceprint takes precedence over a locked input, so a finished button never offers a
  // retry.
  function label(): string {
    if (review.voiceprintAdded) return t('settings.vpRegistered');
    return t(review.voiceprintInputLocked ? 'common.retry' : 'speakerReview.addVoiceprint');
  }
  return (
    <Button
      variant="secondary"
      size="sm"
      className="justify-self-start"
      loading={review.addingVoiceprint}
      disabled={review.saving || review.voiceprintAdded}
      onClick={() => void review.addVoiceprint()}
    >
      {label()}
    </Button>
  );
}
