/*
 * Renders the button that expands or folds details. It keeps no state: the parent owns `expanded`,
 * changes it in `onToggle`, and must give the controlled element the id passed as `controls`.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { ChevronDownIcon } from '#ui/icons/icons.ts';

interface DetailsToggleProps {
  expanded: boolean;
  /** The id of the element that the button expands. */
  controls: string;
  onToggle: () => void;
  children: ReactNode;
}

export const DetailsToggle = ({ expanded, controls, onToggle, children }: DetailsToggleProps) => (
  <button
    type="button"
    aria-expanded={expanded}
    aria-controls={controls}
    className="vl-reach flex items-center gap-1 self-start text-xs text-muted hover:text-ink"
    onClick={onToggle}
  >
    {children}
    <ChevronDownIcon
      size={14}
      className={cn('transition-transform duration-200', expanded && 'rotate-180')}
    />
  </button>
);
