import type { ReactNode } from 'react';
import { useNamedByFrame } from '#ui/page/surroundings.ts';
import { cn } from '#ui/base/cn.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader, type Crumb } from '#ui/page/PageHeader.tsx';
import { SettingsColumns } from './SettingsColumns.tsx';

interface SettingsFrameProps {
  title: string;
  activePath: string;
  crumbs: readonly Crumb[];
  /** Stands before the title. */
  leading?: ReactNode;
  className?: string;
  children: ReactNode;
}

/** The page around settings that have an address of their own below a section. */
export function SettingsFrame({
  title,
  activePath,
  crumbs,
  leading,
  className,
  children,
}: SettingsFrameProps) {
  const namedByFrame = useNamedByFrame();
  return (
    <PageFrame width="wide" className={className}>
      <PageHeader
        title={title}
        breadcrumb={namedByFrame ? [] : crumbs}
        leading={!namedByFrame && leading}
        className={cn(namedByFrame && 'sr-only')}
      />
      <SettingsColumns activePath={activePath}>
        <section aria-label={title} className="min-w-0">
          {children}
        </section>
      </SettingsColumns>
    </PageFrame>
  );
}
