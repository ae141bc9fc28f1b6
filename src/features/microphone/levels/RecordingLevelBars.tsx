import { useLayoutEffect, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';
import { followColors } from '#ui/palette/colorChanges.ts';
import { barsHeight, barsWidth, drawLevelBars } from './drawLevelBars.ts';
import { newestLevels } from './levels.ts';

export interface RecordingLevelBarsProps {
  /** Values from 0 to 1, the newest last. */
  levels: readonly number[];
  /** Subscribes to new levels, which are drawn without a render. */
  follow?: (show: (levels: readonly number[]) => void) => () => void;
  bars?: number;
  paused?: boolean;
  className?: string;
}

/** Shows the newest levels as a row of bars. They are drawn on a canvas, so that a new level needs no layout. */
export function RecordingLevelBars({
  levels,
  follow,
  bars = 28,
  paused = false,
  className,
}: RecordingLevelBarsProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => {
    let newest = levels;
    const draw = () => drawLevelBars(canvas.current!, newestLevels(newest, bars));
    const leaveColors = followColors(draw);
    const leaveLevels = follow?.((later) => {
      newest = later;
      draw();
    });
    return () => {
      leaveColors();
      leaveLevels?.();
    };
  }, [levels, follow, bars, paused]);
  return (
    <canvas
      ref={canvas}
      aria-hidden
      data-paused={paused || undefined}
      style={{ width: barsWidth(bars), height: barsHeight }}
      className={cn('text-accent data-paused:text-faint', className)}
    />
  );
}
