import { cn } from '#ui/base/cn.ts';
import { newestLevels } from './levels.ts';

interface CompactLevelMeterProps {
  levels: readonly number[];
  bars: number;
  paused: boolean;
  className?: string;
}

/** In sixteenths of the full height. */
const heightOf = (level: number, paused: boolean) => (paused ? 2 : 5 + 11 * Math.sqrt(level)) / 16;

/**
 * A few bars that dance with the sound, and lie flat in a pause. They jump: to glide, the page would have to be drawn all
 * the time.
 */
export const CompactLevelMeter = ({ levels, bars, paused, className }: CompactLevelMeterProps) => (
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
