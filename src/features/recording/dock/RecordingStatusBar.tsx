import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

export interface RecordingStatusBarProps {
  /** The place of the bar, for example "dock". */
  variant: string;
  label: string;
  clock: ReactNode;
  meta: ReactNode;
  meter?: ReactNode;
  actions?: ReactNode;
}

/** Shows the state of the running recording in one line. */
export const RecordingStatusBar = ({
  variant,
  label,
  clock,
  meta,
  meter,
  actions,
}: RecordingStatusBarProps) => (
  <div
    role="group"
    aria-label={label}
    data-variant={variant}
    className="flex min-w-0 flex-wrap items-center gap-x-4 gap-y-2"
  >
    {clock}
    <div className={variant === 'dock' ? 'flex min-w-0 flex-1' : 'contents'}>{meter}</div>
    <div
      className={cn(
        'min-w-0 text-sm text-muted',
        // At the bottom of a phone, there is no room for text beside the controls. Text below the controls would push
        // them up, under the button of the assistant.
        variant === 'dock' ? 'order-first basis-full empty:hidden' : 'flex-1 basis-[8rem]',
      )}
    >
      {meta}
    </div>
    {actions}
  </div>
);
