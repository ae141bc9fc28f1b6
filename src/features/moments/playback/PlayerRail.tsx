import './player.css';
import { type KeyboardEvent, useState } from 'react';
import { clamp } from '#base/clamp.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';

interface PlayerRailProps {
  /** The position in seconds. */
  current: number;
  duration: number;
  onSeek: (seconds: number) => void;
}

const clock = (seconds: number) => formatClock(seconds, { hours: false });

/** Seconds by which each arrow key seeks. The slider's own `step` would be too small. */
const secondsOfKey: Record<string, number | undefined> = {
  ArrowLeft: -5,
  ArrowDown: -5,
  ArrowRight: 5,
  ArrowUp: 5,
};

const PlainRail = ({ progress }: { progress: number }) => (
  <>
    <span className="vl-player__track" />
    <span className="vl-player__fill" style={{ width: `${progress * 100}%` }} />
    <span
      className="vl-player__thumb"
      style={{ left: `calc(${progress} * (100% - var(--vl-player-thumb)))` }}
    />
  </>
);

/** Renders the playback position as a slider, with which the user can seek. */
export function PlayerRail({ current, duration, onSeek }: PlayerRailProps) {
  const { t } = useTranslation();
  const progress = duration > 0 ? Math.min(1, current / duration) : 0;
  /**
   * The position for screen readers while the slider has the focus. It changes only when the user seeks, because screen
   * readers would read out each second.
   */
  const [spoken, setSpoken] = useState<number>();
  function seek(seconds: number): void {
    setSpoken(seconds);
    onSeek(seconds);
  }

  function seekByKey(event: KeyboardEvent): void {
    const seconds = secondsOfKey[event.key];
    if (seconds === undefined || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    seek(clamp(current + seconds, 0, duration));
  }

  return (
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
        aria-valuetext={`${clock(spoken ?? current)} / ${clock(duration)}`}
        onFocus={() => setSpoken(current)}
        onBlur={() => setSpoken(undefined)}
        onChange={(event) => seek(event.currentTarget.valueAsNumber)}
        onKeyDown={seekByKey}
      />
    </div>
  );
}
