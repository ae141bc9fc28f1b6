import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/** Offers to know a voice again. */
export function VoiceKeeping({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  if (review.canRegisterVoiceprint)
    return (
      <label className="flex items-center gap-2 text-sm">
        <input
          type="checkbox"
          className="size-4 shrink-0 accent-accent"
          checked={review.registerVoiceprint}
          disabled={review.saving}
          onChange={(event) => review.setRegisterVoiceprint(event.target.checked)}
        />
        {t('speakerReview.saveVoiceprint')}
      </label>
    );
  if (!review.hasVoiceAudio) return null;
  if (review.voiceprintSampleUnavailable)
    return <p className="text-xs text-muted">{t('speakerReview.voiceprintSampleUnavailable')}</p>;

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
