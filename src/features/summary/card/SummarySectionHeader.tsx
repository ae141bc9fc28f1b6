import type { ReactNode } from 'react';
import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';

interface SummarySectionHeaderProps {
  icon: ReactNode;
  title: ReactNode;
  /** Shown at the end of the line. */
  details?: ReactNode;
  /** Id of the element that a click shows or hides. */
  contentId: string;
  open: boolean;
  onToggle: () => void;
  /** Buttons for other actions. */
  children?: ReactNode;
}

/** Shows the title of a section. A click folds the section. */
export const SummarySectionHeader = ({
  icon,
  title,
  details,
  contentId,
  open,
  onToggle,
  children,
}: SummarySectionHeaderProps) => (
  <div className="vl-final-summary-section-header">
    <h2 className="flex min-w-0 flex-1">
      <button
        type="button"
        className="vl-final-summary-section-toggle"
        aria-expanded={open}
        aria-controls={contentId}
        onClick={onToggle}
      >
        <span aria-hidden className="vl-final-summary-section-icon">
          {icon}
        </span>
        <span className="min-w-0 text-base font-semibold wrap-anywhere">{title}</span>
        <span className="vl-final-summary-section-actions">
          {details}
          <MorphIcon
            icon={open ? iconShapes.chevronDown : iconShapes.chevronRight}
            size={14}
            reducedMotion="user"
          />
        </span>
      </button>
    </h2>
    {children}
  </div>
);
