import type { KeyboardEvent } from 'react';
import { clamp } from '#base/clamp.ts';
import { formatClock } from '#texts/formatClock.ts';
import { useTranslation } from '#texts/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';

interface RecordingPlayerControlsProps {
  /** In seconds, as all times here. */
  current: number;
  duration: number;
  playing: boolean;
  rate: number;
  toolbar?: boolean;
  onToggle: () => void;
  onSeek: (seconds: number) => void;
  onCycleRate: () => void;
}

const clock = (seconds: number) => formatClock(seconds, { hours: false });

/** The steps of the slider are made for a pointer: a key goes further. */
const secondsOfKey: Record<string, number | undefined> = {
  ArrowLeft: -5,
  ArrowDown: -5,
  ArrowRight: 5,
  ArrowUp: 5,
};

const PlainRail = ({ progress }: { progress: number }) => (
  <>
    <span className="vl-player__fill" style={{ width: `${progress * 100}%` }} />
    <span
      className="vl-player__thumb"
      style={{ left: `calc(${progress} * (100% - var(--vl-player-thumb)))` }}
    />
  </>
);

/** Play, seek and speed, for whatever is heard. */
export function RecordingPlayerControls({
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
  const progress = duration > 0 ? Math.min(1, current / duration) : 0;

  function seekByKey(event: KeyboardEvent): void {
    const seconds = secondsOfKey[event.key];
    if (seconds === undefined || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    onSeek(clamp(current + seconds, 0, duration));
  }

  return (
    <div className="vl-player">
      <IconButton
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
        <div className="vl-player__rail">
          <SkinSlot
            name="player.rail"
            progress={progress}
            fallback={<PlainRail progress={progress} />}
          />
          <input
            type="range"
            className="vl-player__seek"
            min={0}
            max={duration}
            step={0.1}
            value={Math.min(current, duration)}
            disabled={duration <= 0}
            aria-label={t('detail.seekRecording')}
            aria-valuetext={`${clock(current)} / ${clock(duration)}`}
            onChange={(event) => onSeek(event.currentTarget.valueAsNumber)}
            onKeyDown={seekByKey}
          />
        </div>
        {toolbar ? (
          <span className="vl-player__time-value">{clock(duration)}</span>
        ) : (
          <div className="vl-player__time">
            <span>{clock(current)}</span>
            <span>{clock(duration)}</span>
          </div>
        )}
      </div>
      <IconButton
        className="vl-player__speed vl-reach"
        tooltip={t('detail.recordingSpeed')}
        aria-label={`${t('detail.recordingSpeed')} ${rate}×`}
        onClick={onCycleRate}
      >
        {rate}×
      </IconButton>
    </div>
  );
}
