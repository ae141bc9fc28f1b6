import type { ComponentType, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

interface SettingsRowProps {
  icon?: ComponentType<{ size?: number; className?: string }>;
  label: ReactNode;
  value?: ReactNode;
  action?: ReactNode;
  /** For paths and other values that are read letter by letter. */
  mono?: boolean;
}

/** One setting: what it is, how it stands, and what can be done about it. */
export const SettingsRow = ({
  icon: Icon,
  label,
  value,
  action,
  mono = false,
}: SettingsRowProps) => (
  <div className="flex min-h-14 flex-wrap items-center gap-x-3 gap-y-2 px-4 py-2.5">
    {Icon && (
      <span aria-hidden className="text-muted">
        <Icon size={18} />
      </span>
    )}
    <div className="min-w-0 flex-1 basis-40 sm:flex sm:items-center sm:gap-4">
      <div className="font-medium sm:w-40 sm:shrink-0">{label}</div>
      {value && (
        <div className={cn('min-w-0 wrap-anywhere text-muted', mono && 'font-mono text-xs')}>
          {value}
        </div>
      )}
    </div>
    {action && <div className="ml-auto">{action}</div>}
  </div>
);
