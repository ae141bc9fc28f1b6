import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useFrameContext } from './frameContext.ts';
import { PublicPageShell } from './PublicPageShell.tsx';
import { StatusScreen } from './StatusScreen.tsx';

interface RouteErrorPageProps {
  /** Whether there is no page at this URL. Otherwise, the page failed to load. */
  missing: boolean;
  /** The buttons with which the user can continue. */
  children: ReactNode;
}

/** Shown if there is no page at a URL, or if the page failed to load. */
export function RouteErrorPage({ missing, children }: RouteErrorPageProps) {
  const { t } = useTranslation();
  const { framed } = useFrameContext();
  const screen = (
    <div className="grid flex-1 grid-cols-[minmax(0,1fr)] content-center">
      <StatusScreen
        embedded
        as="div"
        art={missing ? 'not-found' : 'error'}
        title={t(missing ? 'common.pageNotFound' : 'common.pageLoadFailed')}
        hint={t(missing ? 'common.pageNotFoundHint' : 'common.pageLoadFailedHint')}
      >
        {children}
      </StatusScreen>
    </div>
  );
  if (framed) return screen;
  return <PublicPageShell backFallback={appRoutes.home}>{screen}</PublicPageShell>;
}
