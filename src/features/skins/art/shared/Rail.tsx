import type { ReactNode } from 'react';
import { clamp } from '#base/clamp.ts';
import { cn } from '#ui/base/cn.ts';
import { Drawing } from './Drawing.tsx';

const length = 260;

interface RailProps {
  className: string;
  progress: number;
  /** Draws the rail in a box of 260 by 18 units. `played` is the length of the played part in these units. */
  children: (played: number) => ReactNode;
}

/** Stretches a drawing to the size of a player's progress bar. */
export const Rail = ({ className, progress, children }: RailProps) => (
  <Drawing
    className={cn('absolute inset-0 size-full overflow-visible', className)}
    box={`${length} 18`}
    preserveAspectRatio="none"
  >
    {children(clamp(progress, 0, 1) * length)}
  </Drawing>
);
