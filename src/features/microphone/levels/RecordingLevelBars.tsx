import { cn } from '#ui/base/cn.ts';
import { newestLevels } from './levels.ts';

export interface RecordingLevelBarsProps {
  /** Values from 0 to 1, the newest last. */
  levels: readonly number[];
  bars?: number;
  paused?: boolean;
  className?: string;
}

/** Shows the newest levels as a row of bars. */
export const RecordingLevelBars = ({
  levels,
  bars = 28,
  paused = false,
  className,
}: RecordingLevelBarsProps) => (
  <span
    aria-hidden
    data-paused={paused || undefined}
    className={cn('inline-flex h-5 gap-0.5 text-accent data-paused:text-faint', className)}
  >
    {newestLevels(levels, bars).map((level, bar) => (
      <i
        key={bar}
        className="w-0.5 rounded-full bg-current"
        style={{ scale: `1 ${0.14 + 0.86 * level}` }}
      />
    ))}
  </span>
);
