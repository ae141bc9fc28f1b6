/*
 * Draws the buttons, the times and the rail of a player, and keeps no playback state of its own.
 * Position, duration and speed come in as props, and clicks and seeks go back through the
 * callbacks, so the owner must pass new values before anything changes on screen.
 */
import type { Ref } from 'react';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { PlayerRail } from './PlayerRail.tsx';

interface RecordingPlayerControlsProps {
  /** Ref for the button that plays and pauses. */
  toggleRef?: Ref<HTMLButtonElement>;
  /** The position in seconds. */
  current: number;
  duration: number;
  playing: boolean;
  /** The playback speed, needed only together with `onCycleRate`. */
  rate?: number;
  /**
   * Puts the two times on either side of the rail instead of below it.
   */
  toolbar?: boolean;
  onToggle: () => void;
  onSeek: (seconds: number) => void;
  /**
   * Without this callback there is no speed button. With it, `rate` must be given too, as it is
   * both the button's text and part of its label, such as 1.25×.
   */
  onCycleRate?: () => void;
}

/**
 * Both times use this format, as does the rail, so they always look alike.
 */
const clock = (seconds: number) => formatClock(seconds, { hours: false });

export function RecordingPlayerControls({
  toggleRef,
  current,
  duration,
  playing,
  rate,
  toolbar = false,
  onToggle,
  onSeek,
  onCycleRate,
}: RecordingPlayerControlsProps) {
  const { t } = useTranslation();
  return (
    <div className="vl-player">
      <IconButton
        ref={toggleRef}
        className="vl-player__toggle vl-reach"
        aria-label={t(playing ? 'detail.pauseRecording' : 'detail.playRecording')}
        onClick={onToggle}
      >
        <SkinSlot
          name="player.toggle"
          playing={playing}
          fallback={<PlaybackGlyph playing={playing} />}
        />
      </IconButton>
      <div className="vl-player__progress">
        {toolbar && <span className="vl-player__time-value">{clock(current)}</span>}
        <PlayerRail current={current} duration={duration} onSeek={onSeek} />
        {toolbar ? (
          <span className="vl-player__time-value">{clock(duration)}</span>
        ) : (
          <div className="vl-player__time">
            <span>{clock(current)}</span>
            <span>{clock(duration)}</span>
          </div>
        )}
      </div>
      {onCycleRate && (
        <IconButton
          className="vl-player__speed vl-reach"
          tooltip={t('detail.recordingSpeed')}
          aria-label={`${t('detail.recordingSpeed')} ${rate}×`}
          onClick={onCycleRate}
        >
          {rate}×
        </IconButton>
      )}
    </div>
  );
}
