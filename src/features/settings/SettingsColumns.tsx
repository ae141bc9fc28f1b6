import type { ReactNode } from 'react';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { cn } from '#ui/base/cn.ts';
import { SettingsNav } from './SettingsNav.tsx';

interface SettingsColumnsProps {
  activePath?: string;
  /** Where there is room for one column, the sections are listed only here if a section leads back. */
  home?: boolean;
  children: ReactNode;
}

/** The list of sections with what belongs to one of them beside it. */
export function SettingsColumns({ home = false, activePath, children }: SettingsColumnsProps) {
  const { inWorkspace } = useSurroundings();
  return (
    <div
      data-home={home || undefined}
      className="grid gap-8 lg:grid-cols-[15.5rem_minmax(0,1fr)] lg:gap-10"
    >
      <div className={cn('lg:-ml-3', !home && (inWorkspace ? 'max-lg:hidden' : 'max-md:hidden'))}>
        <SettingsNav activePath={activePath} />
      </div>
      {children}
    </div>
  );
}
