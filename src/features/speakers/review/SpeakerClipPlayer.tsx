import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PauseIcon, Volume2Icon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';

interface SpeakerClipPlayerProps {
  url: string;
  /** Where the clip begins in the sound at the address. */
  startMs?: number;
  durationMs: number;
  /** Names the button that plays. */
  label: string;
  autoPlay?: boolean;
  /** The sound could not be loaded. */
  onUnavailable: () => void;
}

/** In seconds. Less of a voice tells nobody anything. */
const shortestClip = 0.5;

/** Plays a stretch of a sound, again and again. */
export function SpeakerClipPlayer({
  url,
  startMs = 0,
  durationMs,
  label,
  autoPlay = false,
  onUnavailable,
}: SpeakerClipPlayerProps) {
  const { t } = useTranslation();
  const audio = useRef<HTMLAudioElement>(null);
  const [playing, setPlaying] = useState(false);
  const [failed, setFailed] = useState(false);
  const [origin, setOrigin] = useState(0);
  const start = origin + Math.max(0, startMs / 1000);
  const end = start + Math.max(shortestClip, durationMs / 1000);

  useEffect(() => {
    const element = audio.current!;
    // It would be heard on without being there.
    return () => element.pause();
  }, []);

  function keepInside(element: HTMLAudioElement): void {
    const { currentTime } = element;
    if (currentTime < start || currentTime >= end) element.currentTime = start;
  }

  async function toggle(element: HTMLAudioElement): Promise<void> {
    if (playing) return element.pause();
    setFailed(false);
    keepInside(element);
    try {
      await element.play();
    } catch (failure) {
      if (!isAbortError(failure)) setFailed(true);
    }
  }

  return (
    <>
      {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- its words stand beside it */}
      <audio
        ref={audio}
        src={url}
        autoPlay={autoPlay}
        preload="metadata"
        hidden
        // An address can itself lead to a place within a longer sound.
        onLoadedMetadata={({ currentTarget }) => {
          const { currentTime } = currentTarget;
          setOrigin(currentTime);
          currentTarget.currentTime = currentTime + start;
        }}
        onPlay={({ currentTarget }) => {
          keepInside(currentTarget);
          setPlaying(true);
        }}
        onPause={() => setPlaying(false)}
        onTimeUpdate={({ currentTarget }) => {
          if (currentTarget.currentTime < end) return;
          currentTarget.pause();
          currentTarget.currentTime = start;
        }}
        onError={() => {
          setPlaying(false);
          setFailed(true);
          onUnavailable();
        }}
      />
      <IconButton
        aria-label={playing ? t('detail.pauseRecording') : label}
        aria-pressed={playing}
        onClick={() => void toggle(audio.current!)}
      >
        {playing ? <PauseIcon size={18} /> : <Volume2Icon size={18} />}
      </IconButton>
      {failed && <ErrorNotice message={t('share.recordingFailed')} />}
    </>
  );
}
