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

/** A few bars that dance with the sound, and lie flat in a pause. */
export const CompactLevelMeter = ({ levels, bars, paused, className }: CompactLevelMeterProps) => (
  <span aria-hidden className={cn('inline-flex h-4 items-center gap-0.5 text-accent', className)}>
    {newestLevels(levels, bars).map((level, bar) => (
      <i
        key={bar}
        className="h-4 w-0.5 rounded-full bg-current transition-[scale] duration-120"
        style={{ scale: `1 ${heightOf(level, paused)}`, transitionDelay: `${bar * 8}ms` }}
      />
    ))}
  </span>
);
