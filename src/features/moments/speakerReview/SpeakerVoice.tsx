/*
 * Lets the user hear the speaker under review and read something that they said. The sound has
 * three possible sources, tried in this order: a preview that has been loaded, a button that loads
 * one, or a clip of the recording. Nothing is kept here: both components read the review state
 * that they are given.
 */
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Volume2Icon } from '#ui/icons/icons.ts';
import { SpeakerClipPlayer } from './SpeakerClipPlayer.tsx';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/**
 * Reads `current` without a check, so it may only be rendered while there is a current speaker.
 * SpeakerVoice returns early otherwise.
 */
function Sound({ review }: { review: SpeakerReviewState }) {
  const { t } = useTranslation();
  const { current, preview, previewLoading, recordingClip, markAudioUnavailable } = review;
  const label = t('speakerReview.preview');
  // The key joins speaker and URL, so a change of either mounts a new player instead of reusing
  // the old one.
  if (preview)
    return (
      <SpeakerClipPlayer
        key={`${current!.speaker_id} ${preview.download_url}`}
        url={preview.download_url}
        durationMs={preview.duration_ms}
        label={label}
        autoPlay
        onUnavailable={markAudioUnavailable}
      />
    );
  if (current!.preview_available)
    return (
      <IconButton
        className="vl-reach"
        aria-label={label}
        disabled={previewLoading}
        onClick={() => {
          review.dismissError();
          void review.loadPreview();
        }}
      >
        {previewLoading ? <Spinner size={18} /> : <Volume2Icon size={18} />}
      </IconButton>
    );
  if (!recordingClip) return null;
  return (
    <SpeakerClipPlayer
      key={`${current!.speaker_id} ${recordingClip.download_url}`}
      url={recordingClip.download_url}
      startMs={recordingClip.start_ms}
      durationMs={recordingClip.duration_ms}
      label={label}
      onUnavailable={markAudioUnavailable}
    />
  );
}

/** Shows a quote of the current speaker, and a button that plays their voice. */
export function SpeakerVoice({ review }: { review: SpeakerReviewState }) {
  const { current, preview, recordingClip } = review;
  if (!current) return null;
  // The clip is not offered while a preview is available, so its text must not be quoted either.
  const clip = current.preview_available ? undefined : recordingClip;
  // An empty text counts as missing here and falls through to the next source.
  const quote = preview?.sample_text || clip?.sample_text || current.sample_text;
  return (
    <div className="flex flex-wrap items-center gap-2 empty:hidden">
      <Sound review={review} />
      {quote && (
        <blockquote className="line-clamp-3 min-w-0 flex-1 text-sm wrap-anywhere text-muted">
          {quote}
        </blockquote>
      )}
    </div>
  );
}
