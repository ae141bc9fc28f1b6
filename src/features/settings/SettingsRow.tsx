/*
 * Lays out one line of a settings card: an optional icon, the label with its value, and an action
 * at the end, with label and value side by side once the container is wide enough.
 */
import type { ComponentType, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import type { LucideProps } from '#ui/icons/icons.ts';

interface SettingsRowProps {
  icon?: ComponentType<Omit<LucideProps, 'ref'>>;
  label: ReactNode;
  /**
   * An empty string, null or false leaves out the element around the value.
   */
  value?: ReactNode;
  /**
   * May be the false of a condition that did not hold, which React renders as nothing.
   */
  action?: ReactNode;
  /** Uses a monospaced font, for paths and similar values. */
  mono?: boolean;
}

/** Shows a setting with its value and an action. */
export const SettingsRow = ({
  icon: Icon,
  label,
  value,
  action,
  mono = false,
}: SettingsRowProps) => (
  <div className="flex min-h-14 items-center gap-3 px-4 py-2.5">
    {Icon && (
      <span aria-hidden className="text-muted">
        <Icon size={18} />
      </span>
    )}
    <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-4 gap-y-2">
      <div className="min-w-0 flex-1 basis-[7rem] @lg:flex @lg:items-center @lg:gap-4">
        <div className="font-medium @lg:w-40 @lg:shrink-0">{label}</div>
        {value && (
          <div className={cn('min-w-0 wrap-anywhere text-muted', mono && 'font-mono text-xs')}>
            {value}
          </div>
        )}
      </div>
      {action}
    </div>
  </div>
);
