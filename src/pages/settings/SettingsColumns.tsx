import type { ComponentProps, ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { SettingsNav } from './SettingsNav.tsx';

interface SettingsColumnsProps extends ComponentProps<typeof SettingsNav> {
  /** Where there is room for one column, the sections are listed only here. */
  home?: boolean;
  className?: string;
  children: ReactNode;
}

/** The list of sections with what belongs to one of them beside it. */
export const SettingsColumns = ({
  home = false,
  className,
  children,
  ...nav
}: SettingsColumnsProps) => (
  <div
    data-home={home || undefined}
    className={cn('grid gap-8 lg:grid-cols-[15.5rem_minmax(0,1fr)] lg:gap-10', className)}
  >
    <div className={cn('lg:-ml-3', !home && 'max-lg:hidden')}>
      <SettingsNav {...nav} />
    </div>
    {children}
  </div>
);
