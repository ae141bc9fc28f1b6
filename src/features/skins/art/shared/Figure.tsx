import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

interface FigureProps {
  className: string;
  /** In pixels. Without it the figure is as large as its styles say. */
  size?: number;
  /** As high as wide, if not said otherwise. */
  height?: number;
  children: ReactNode;
}

/** Holds a picture of the skin, which fills it. */
export const Figure = ({ className, size, height = size, children }: FigureProps) => (
  <span
    className={cn('block [&>svg]:size-full', className)}
    style={{ width: size, height }}
    aria-hidden
  >
    {children}
  </span>
);
