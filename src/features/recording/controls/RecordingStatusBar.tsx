import type { ReactNode } from 'react';

export interface RecordingStatusBarProps {
  /** Where it stands, for example "dock". */
  variant: string;
  label: string;
  clock: ReactNode;
  meta: ReactNode;
  meter?: ReactNode;
  actions?: ReactNode;
}

/** One line about the running recording. */
export const RecordingStatusBar = ({
  variant,
  label,
  clock,
  meta,
  meter,
  actions,
}: RecordingStatusBarProps) => (
  <div
    // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- a legend cannot share its line
    role="group"
    aria-label={label}
    data-variant={variant}
    className="flex min-w-0 flex-wrap items-center gap-x-4 gap-y-2"
  >
    {clock}
    {meter}
    <div className="min-w-0 flex-1 text-sm text-muted">{meta}</div>
    {actions}
  </div>
);
