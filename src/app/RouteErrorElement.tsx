import { useEffect, useEffectEvent, useState } from 'react';
import { isRouteErrorResponse, Link, useLocation, useNavigate, useRouteError } from 'react-router';
import { isChunkLoadError } from '#base/chunkReload.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useTranslation } from '#i18n/texts.ts';
import { HouseIcon, RefreshCwIcon } from '#ui/icons/icons.ts';
import { RouteErrorPage } from '#ui/page/RouteErrorPage.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { appRoutes } from '#routing/paths.ts';

const siteCheckMs = 2000;

/** The path that was last reopened automatically. Prevents an endless loop if the page fails again. */
let openedAgain: string | undefined;

/** Reopens a page that couldn't be loaded, as soon as the site is reachable. */
function useOpeningOnceOnline(failure: unknown, online: boolean): void {
  const navigate = useNavigate();
  const location = useLocation();
  const open = useEffectEvent(() => {
    if (openedAgain === location.pathname) return;
    openedAgain = location.pathname;
    void navigate(location, { replace: true, state: location.state });
  });
  useEffect(() => {
    if (!failure) return undefined;
    let isShown = true;
    const timer = setInterval(async () => {
      const isReached = await isSiteReachable();
      if (!isReached) openedAgain = undefined;
      if (!isReached || !isShown) return;
      clearInterval(timer);
      open();
    }, siteCheckMs);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
    // `online` is listed so that the check starts again when the network is back.
  }, [failure, online]);
}

/** Shown for an unknown address, and after an error in a page. */
export function RouteErrorElement({ notFound = false }: { notFound?: boolean }) {
  const { t } = useTranslation();
  const failure = useRouteError();
  const location = useLocation();
  const navigate = useNavigate();
  const isRecording = useMicrophoneUse(({ busy }) => busy);
  const online = useOnlineState();
  const showToast = useToast();
  const [retrying, setRetrying] = useState(false);
  const missing = notFound || (isRouteErrorResponse(failure) && failure.status === 404);
  useEffect(() => {
    if (!missing && failure) reportUnexpectedError(failure, 'fatal');
  }, [missing, failure]);

  const isUnfetched = !missing && isChunkLoadError(failure);
  useOpeningOnceOnline(isUnfetched && failure, online);

  // A reload would interrupt the recording. So first render the page again, and reload only if it fails once more.
  const staysHere = isRecording && location.state?.isOpenedAgain !== true;
  const openedAgain = { ...location.state, isOpenedAgain: true };

  async function retry(): Promise<void> {
    if (staysHere) return navigate(location, { replace: true, state: openedAgain });
    setRetrying(true);
    if (await isSiteReachable()) {
      window.location.reload();
      return;
    }
    setRetrying(false);
    showToast(t('common.networkError'), 'error');
  }

  return (
    <RouteErrorPage missing={missing}>
      <Button asChild>
        {/* Reload only after a crash. Without a network, a reload would end on the browser's own error page. */}
        <Link
          to={appRoutes.home}
          state={staysHere ? { isOpenedAgain: true } : undefined}
          reloadDocument={!missing && online && !isUnfetched && !staysHere}
        >
          <HouseIcon size={16} />
          {t('common.backHome')}
        </Link>
      </Button>
      {!missing && (
        <Button variant="secondary" disabled={!online} loading={retrying} onClick={retry}>
          <RefreshCwIcon size={16} />
          {t(online ? 'common.retry' : 'common.offlineTitle')}
        </Button>
      )}
    </RouteErrorPage>
  );
}
