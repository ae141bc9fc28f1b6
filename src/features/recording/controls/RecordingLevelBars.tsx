/*
 * Draws one thin bar for each level that `newestLevels` returns, and hands the level to CSS as a
 * custom property that scales the bar. Silence still leaves 14% of the height: 0 gives 0.14, 0.5
 * gives 0.57 and 1 gives 1.
 */
import { cn } from '#ui/base/cn.ts';
import { newestLevels } from './levels.ts';

export interface RecordingLevelBarsProps {
  /** From 0 to 1, the newest last. */
  levels: readonly number[];
  bars?: number;
  paused?: boolean;
  className?: string;
}

/** The newest levels as a row of bars. */
export const RecordingLevelBars = ({
  levels,
  bars = 28,
  paused = false,
  className,
}: RecordingLevelBarsProps) => (
  <span
    aria-hidden
    data-paused={paused || undefined}
    className={cn(
      'inline-flex h-5 items-center gap-0.5 text-accent data-paused:text-faint',
      className,
    )}
  >
    {newestLevels(levels, bars).map((level, bar) => (
      <i
        key={bar}
        style={{ '--vl-level': level }}
        className="h-full w-0.5 scale-y-[calc(0.14+0.86*var(--vl-level))] rounded-full bg-current"
      />
    ))}
  </span>
);
