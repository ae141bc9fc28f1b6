import type { ReactNode } from 'react';
import { clamp } from '#base/clamp.ts';
import { cn } from '#ui/base/cn.ts';
import { Drawing } from './Drawing.tsx';

const length = 260;

interface RailProps {
  className: string;
  progress: number;
  /** Draws on a rail of 260 by 18 units, played up to the given one. */
  children: (played: number) => ReactNode;
}

/** Stretches a drawing over the whole rail of a player. */
export const Rail = ({ className, progress, children }: RailProps) => (
  <Drawing
    className={cn('absolute inset-0 size-full overflow-visible', className)}
    box={`${length} 18`}
    preserveAspectRatio="none"
  >
    {children(clamp(progress, 0, 1) * length)}
  </Drawing>
);
