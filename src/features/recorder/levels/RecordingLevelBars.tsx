import { cn } from '#ui/base/cn.ts';
import { newestLevels } from './levels.ts';

export interface RecordingLevelBarsProps {
  /** From 0 to 1, the newest last. */
  levels: readonly number[];
  bars?: number;
  paused?: boolean;
  className?: string;
}

/** In pixels. */
const height = 20;
const thickness = 2;
const distance = 4;

function barAt(level: number, place: number): string {
  // Nobody sees less than half a pixel, and long numbers make long texts.
  const half = Math.round(height * (0.14 + 0.86 * level) - thickness) / 2;
  return `M${place * distance + thickness / 2} ${height / 2 - half}v${2 * half}`;
}

/** The newest levels as a row of bars. They change ten times a second, so that all of them are one line. */
export const RecordingLevelBars = ({
  levels,
  bars = 28,
  paused = false,
  className,
}: RecordingLevelBarsProps) => (
  <svg
    aria-hidden
    data-paused={paused || undefined}
    width={bars * distance - thickness}
    height={height}
    className={cn('text-accent data-paused:text-faint', className)}
  >
    <path
      d={newestLevels(levels, bars).map(barAt).join('')}
      stroke="currentColor"
      strokeWidth={thickness}
      strokeLinecap="round"
    />
  </svg>
);
