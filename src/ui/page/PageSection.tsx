import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

interface PageSectionProps {
  title?: ReactNode;
  /** A short note beside the title or the action. */
  meta?: ReactNode;
  action?: ReactNode;
  /** The id of the title element, which gives the section its accessible name. */
  labelledBy?: string;
  className?: string;
  children?: ReactNode;
}

export function PageSection({
  title,
  meta,
  action,
  labelledBy,
  className,
  children,
}: PageSectionProps) {
  return (
    <section
      className={cn('vl-u2-section', className)}
      aria-labelledby={title ? labelledBy : undefined}
    >
      {(title || action) && (
        <div className="vl-u2-section__head">
          {title && (
            <h2 className="vl-u2-section__title" id={labelledBy}>
              {title}
            </h2>
          )}
          {meta && <span className="vl-u2-section__meta">{meta}</span>}
          {action && <div className="vl-u2-section__action">{action}</div>}
        </div>
      )}
      {children}
    </section>
  );
}
