import { useEffect, useRef, useState } from 'react';
import { hearAlone } from '#base/hearAlone.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PauseIcon, Volume2Icon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';

interface SpeakerClipPlayerProps {
  url: string;
  /** The start of the clip within the sound at `url`. */
  startMs?: number;
  durationMs: number;
  /** The accessible name of the play button. */
  label: string;
  autoPlay?: boolean;
  /** Called if the sound can't be loaded. If the player is still shown afterwards, it shows an error. */
  onUnavailable: () => Promise<void>;
}

/** The shortest clip in seconds. A shorter one is not enough to recognise a voice. */
const shortestClip = 0.5;

/** Plays a part of a sound. The user can repeat it. */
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
  const start = useRef(0);
  const length = Math.max(shortestClip, durationMs / 1000);

  useEffect(() => {
    const element = audio.current!;
    // Pause the audio element, because it would continue to play after React has removed it.
    return () => element.pause();
  }, []);

  function keepInside(element: HTMLAudioElement): void {
    const played = element.currentTime - start.current;
    if (played < 0 || played >= length) element.currentTime = start.current;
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
      <audio
        ref={audio}
        src={url}
        preload="metadata"
        hidden
        // The URL itself may specify a start time, to which `startMs` is added.
        onLoadedMetadata={({ currentTarget }) => {
          start.current = currentTarget.currentTime + Math.max(0, startMs / 1000);
          currentTarget.currentTime = start.current;
          // If the browser blocks autoplay, the user can press the button.
          if (autoPlay) currentTarget.play().catch(() => {});
        }}
        onPlay={({ currentTarget }) => {
          hearAlone(currentTarget);
          keepInside(currentTarget);
          setPlaying(true);
        }}
        onPause={() => setPlaying(false)}
        onTimeUpdate={({ currentTarget }) => {
          if (currentTarget.currentTime < start.current + length) return;
          currentTarget.pause();
          currentTarget.currentTime = start.current;
        }}
        onError={async () => {
          setPlaying(false);
          await onUnavailable();
          setFailed(true);
        }}
      />
      <IconButton
        className="vl-reach"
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
