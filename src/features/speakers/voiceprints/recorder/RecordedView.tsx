/*
 * Plays back a recorded sample and warns if it is too short to be saved. `useSamplePlayback` keeps
 * the stop function of the current playback in a ref, so that the button and the effect cleanup
 * end the same playback.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PlayIcon, RotateCcwIcon, SquareIcon } from '#ui/icons/icons.ts';
import type { VoiceprintPcmSample } from './pcm.ts';
import { playPcm } from './playPcm.ts';
import { isLongEnough, shortestSample } from './sampleRules.ts';

/** Returns a function that plays the sample or stops it. */
function useSamplePlayback(sample?: VoiceprintPcmSample) {
  const [playing, setPlaying] = useState(false);
  // Starts as an empty function, so that it can be called before anything has been played. It is a
  // ref because the cleanup needs the latest function, and a change needs no new render.
  const stop = useRef(() => {});
  // Stop playing when the sample changes or the component unmounts.
  useEffect(() => () => stop.current(), [sample]);

  function toggle(): void {
    // Leaves `playing` as it is. Only the callback passed to `playPcm` sets it back to false.
    if (playing || !sample) return stop.current();
    setPlaying(true);
    stop.current = playPcm(sample, () => setPlaying(false));
  }
  return { playing, toggle };
}

interface RecordedViewProps {
  /**
   * The text rounds the duration, so 4.6 seconds appear as 5, while `isLongEnough` receives the
   * sample with its exact duration.
   */
  sample: VoiceprintPcmSample;
  /** Set if no other button lets the user record again. */
  onRedo?: () => void;
  redoDisabled: boolean;
}

/** Lets the user listen to a sample before saving it. */
export function RecordedView({ sample, onRedo, redoDisabled }: RecordedViewProps) {
  const { t } = useTranslation();
  const { playing, toggle } = useSamplePlayback(sample);
  return (
    <>
      <div className="flex flex-wrap items-center gap-3 text-sm text-muted">
        <Button variant="secondary" aria-pressed={playing} onClick={toggle}>
          {playing ? <SquareIcon size={14} fill="currentColor" /> : <PlayIcon size={16} />}
          {t(playing ? 'settings.vpStop' : 'speakerReview.preview')}
        </Button>
        {onRedo && (
          <IconButton
            title={t('settings.vpRedo')}
            disabled={redoDisabled}
            className="size-9 hover:bg-surface"
            onClick={onRedo}
          >
            <RotateCcwIcon size={16} />
          </IconButton>
        )}
        {t('settings.vpRecorded', { s: Math.round(sample.duration_sec) })}
      </div>
      {!isLongEnough(sample) && (
        <p className="text-sm text-danger">{t('settings.vpTooShort', { min: shortestSample })}</p>
      )}
    </>
  );
}
