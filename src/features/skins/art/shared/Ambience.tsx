import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

/** Contains the drawings that a skin shows behind the whole page. */
export const Ambience = ({ className, children }: { className: string; children: ReactNode }) => (
  <div
    className={cn('pointer-events-none fixed inset-0 -z-1 overflow-hidden', className)}
    aria-hidden
  >
    {children}
  </div>
);
