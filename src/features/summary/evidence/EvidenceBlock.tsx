/*
 * Wraps a statement in one `div` and passes its sources on to the popover.
 */
import type { ReactNode } from 'react';
import type { EvidenceSource } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { EvidencePopover } from './EvidencePopover.tsx';

interface EvidenceBlockProps {
  sources: readonly EvidenceSource[];
  className?: string;
  children: ReactNode;
}

/** Shows a statement, with a button that opens its evidence. */
export function EvidenceBlock({ sources, className, children }: EvidenceBlockProps) {
  // With an empty list, the wrapper keeps the caller's `className` but gets neither `has-evidence`
  // nor a popover.
  if (sources.length === 0) return <div className={className}>{children}</div>;
  return (
    <div className={cn('vl-source-jump has-evidence', className)}>
      {children}
      <EvidencePopover sources={sources} />
    </div>
  );
}
