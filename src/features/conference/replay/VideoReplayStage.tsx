/*
 * Puts the controls of a replay under the video that is passed in as `children`. Position,
 * duration and the playing state come from the props, and clicks on play and moves of the rail go
 * back through callbacks, so the parent stays in charge of playback. Only mute and fullscreen are
 * handled here. Mute is written to the `<video>` element itself, and the local state follows the
 * element's events.
 */
import { type ReactNode, type Ref, useEffect, useRef, useState } from 'react';
import { useFullscreen } from '#features/broadcast/playback/useFullscreen.ts';
import { PlayerRail } from '#features/moments/playback/PlayerRail.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import { ConferenceCaptionToggle } from '../reading/ConferenceCaptionToggle.tsx';
import { formatReplayClock } from './timeline.ts';

interface VideoReplayStageProps {
  /** Receives the button for play and pause. */
  toggleRef: Ref<HTMLButtonElement>;
  /** In seconds, like `duration`. */
  position: number;
  duration: number;
  /** Says which of several files is playing. */
  partLabel?: string;
  playing: boolean;
  /**
   * Only marks the stage as busy. The controls stay usable while the video waits for data.
   */
  buffering: boolean;
  onToggle: () => void;
  onSeek: (seconds: number) => void;
  /** The `<video>` element. */
  children: ReactNode;
}

/** Renders a video with its controls. */
export function VideoReplayStage({
  toggleRef,
  position,
  duration,
  partLabel,
  playing,
  buffering,
  onToggle,
  onSeek,
  children,
}: VideoReplayStageProps) {
  const { t } = useTranslation();
  const stage = useRef<HTMLDivElement>(null);
  const [isFullscreen, toggleFullscreen] = useFullscreen(stage);
  const [isMuted, setMuted] = useState(false);
  // Searches at the time of the call, so it works only after mounting and needs a `<video>` among
  // the children. Call it from effects and handlers, not while rendering.
  const videoOf = () => stage.current!.querySelector('video')!;

  // The mute button changes only `video.muted`. This listener brings the change back into
  // `isMuted`, so the button also follows changes made elsewhere. It is added once, so the same
  // element has to stay in place while the stage is mounted.
  useEffect(() => {
    const video = videoOf();
    const updateMuted = () => setMuted(video.muted);
    video.addEventListener('volumechange', updateMuted);
    return () => video.removeEventListener('volumechange', updateMuted);
  }, []);

  // `isFullscreen || undefined` removes the attribute outside fullscreen. With `false`, React
  // would write `data-fullscreen="false"`, and a selector for the attribute would still match.
  return (
    <div
      ref={stage}
      className="vl-replay__stage"
      data-fullscreen={isFullscreen || undefined}
      aria-busy={buffering}
    >
      {children}
      <div className="vl-replay__controls">
        <PlayerRail current={position} duration={duration} onSeek={onSeek} />
        <IconButton
          ref={toggleRef}
          aria-label={t(
            playing ? 'conference.media.videoReplayPause' : 'conference.media.videoReplayPlay',
          )}
          onClick={onToggle}
        >
          <PlaybackGlyph playing={playing} />
        </IconButton>
        <span className="vl-replay__clock">
          <span>
            {formatReplayClock(position)} / {formatReplayClock(duration)}
          </span>
          {partLabel && <span className="vl-replay__part">{partLabel}</span>}
        </span>
        <ConferenceCaptionToggle />
        <IconButton
          aria-pressed={isMuted}
          aria-label={t(
            isMuted ? 'conference.media.videoReplayUnmute' : 'conference.media.videoReplayMute',
          )}
          onClick={() => (videoOf().muted = !isMuted)}
        >
          <MorphIcon
            icon={isMuted ? iconShapes.mute : iconShapes.volume}
            size={18}
            reducedMotion="user"
          />
        </IconButton>
        <IconButton
          aria-pressed={isFullscreen}
          aria-label={t(
            isFullscreen
              ? 'conference.media.videoReplayExitFullscreen'
              : 'conference.media.videoReplayFullscreen',
          )}
          onClick={() => void toggleFullscreen()}
        >
          <MorphIcon
            icon={isFullscreen ? iconShapes.exitFullscreen : iconShapes.fullscreen}
            size={18}
            reducedMotion="user"
          />
        </IconButton>
      </div>
    </div>
  );
}
