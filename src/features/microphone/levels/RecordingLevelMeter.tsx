import { cn } from '#ui/base/cn.ts';
import { DEFAULT_LEVEL_METER_BARS, meterBars, newestLevels } from './levels.ts';

interface CompactLevelMeterProps {
  levels: readonly number[];
  bars: number;
  paused: boolean;
  className?: string;
}

/** Returns a fraction of the full height, in steps of a sixteenth. */
const heightOf = (level: number, paused: boolean) => (paused ? 2 : 5 + 11 * Math.sqrt(level)) / 16;

/** Shows a few bars that follow the sound. A transition would make the browser paint all the time. */
const CompactLevelMeter = ({ levels, bars, paused, className }: CompactLevelMeterProps) => (
  <span aria-hidden className={cn('inline-flex h-4 items-center gap-0.5 text-accent', className)}>
    {newestLevels(levels, bars).map((level, bar) => (
      <i
        key={bar}
        className="h-4 w-0.5 rounded-full bg-current"
        style={{ scale: `1 ${heightOf(level, paused)}` }}
      />
    ))}
  </span>
);

export interface RecordingLevelMeterProps {
  /** Values from 0 to 1, the newest last. */
  levels: readonly number[];
  paused?: boolean;
  bars?: number;
  /** Whether to show only a few bars with the newest levels. */
  compact?: boolean;
  className?: string;
}

const looks = { recorded: 'bg-accent', blank: 'bg-line-strong/60', future: 'bg-line-strong/30' };

/** Shows the sound level of the last seconds. The newest level is in the middle of the meter. */
export function RecordingLevelMeter({
  levels,
  paused = false,
  bars = DEFAULT_LEVEL_METER_BARS,
  compact = bars <= 8,
  className,
}: RecordingLevelMeterProps) {
  if (compact)
    return <CompactLevelMeter levels={levels} bars={bars} paused={paused} className={className} />;
  return (
    <div
      aria-hidden
      data-paused={paused || undefined}
      className={cn(
        'relative flex h-9 w-full min-w-0 items-center justify-between data-paused:opacity-60',
        className,
      )}
    >
      {meterBars(levels, bars).map(({ level, kind }, bar) => (
        <i
          key={bar}
          className={cn('w-[max(1px,45%/var(--vl-bars))] rounded-full', looks[kind])}
          style={{ '--vl-bars': bars, height: 5 + level * 31 }}
        />
      ))}
      {levels.length > 0 && (
        <span className="absolute inset-y-0 left-1/2 w-0.5 -translate-x-1/2 rounded-full bg-danger" />
      )}
    </div>
  );
}
