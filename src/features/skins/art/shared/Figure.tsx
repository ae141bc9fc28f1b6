import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

interface FigureProps {
  className: string;
  /** The width in pixels. If undefined, the size comes from the styles. */
  size?: number;
  /** The height in pixels. By default, the height equals the width. */
  height?: number;
  children: ReactNode;
}

/** Wraps a drawing, and sets its size. */
export const Figure = ({ className, size, height = size, children }: FigureProps) => (
  <span
    className={cn('block [&>svg]:size-full', className)}
    style={{ width: size, height }}
    aria-hidden
  >
    {children}
  </span>
);
