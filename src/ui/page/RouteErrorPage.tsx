import type { ReactNode } from 'react';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { CloudAlertIcon, CompassIcon } from '#ui/icons/icons.ts';
import { PageFrame } from './PageFrame.tsx';
import { PageHeader } from './PageHeader.tsx';
import { PageSection } from './PageSection.tsx';
import { PublicPageShell } from './PublicPageShell.tsx';

interface RouteErrorPageProps {
  /** Nothing has this address; else its page failed. */
  missing: boolean;
  /** The actions that lead on. */
  children: ReactNode;
}

/** Stands where a route has no page, or its page failed. */
export function RouteErrorPage({ missing, children }: RouteErrorPageProps) {
  const { t } = useTranslation();
  const Icon = missing ? CompassIcon : CloudAlertIcon;
  return (
    <PublicPageShell backFallback={appRoutes.home}>
      <PageFrame width="read">
        <PageHeader
          title={t(missing ? 'common.pageNotFound' : 'common.pageLoadFailed')}
          leading={<Icon size={20} />}
        />
        <PageSection>
          <div className="flex flex-wrap gap-3">{children}</div>
        </PageSection>
      </PageFrame>
    </PublicPageShell>
  );
}
