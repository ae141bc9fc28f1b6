import { useEffect } from 'react';
import { isRouteErrorResponse, Link, useRouteError } from 'react-router';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { HouseIcon, RefreshCwIcon } from '#ui/icons/icons.ts';
import { RouteErrorPage } from '#ui/page/RouteErrorPage.tsx';
import { appRoutes } from './paths.ts';

/** What is shown where no route matches, or where a page failed. */
export function RouteErrorElement({ notFound = false }: { notFound?: boolean }) {
  const { t } = useTranslation();
  const failure = useRouteError();
  const online = useOnlineState();
  const missing = notFound || (isRouteErrorResponse(failure) && failure.status === 404);
  useEffect(() => {
    if (!missing && failure) reportUnexpectedError(failure, 'fatal');
  }, [missing, failure]);
  return (
    <RouteErrorPage missing={missing}>
      <Button asChild>
        {/* Without a network a reload would end in a page of the browser. */}
        <Link to={appRoutes.home} reloadDocument={!missing && online}>
          <HouseIcon size={16} />
          {t('common.backHome')}
        </Link>
      </Button>
      {!missing && (
        <Button variant="secondary" disabled={!online} onClick={() => location.reload()}>
          <RefreshCwIcon size={16} />
          {t(online ? 'common.retry' : 'common.offlineTitle')}
        </Button>
      )}
    </RouteErrorPage>
  );
}
