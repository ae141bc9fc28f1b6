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

const lookAgainMs = 2000;

/** Which page was opened again since the site could be reached. If that has failed, too, only a new version has it. */
let openedAgain: string | undefined;

/** Opens a page that could not be fetched once the site can be reached again. Looks no further when it is reached. */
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
    }, lookAgainMs);
    return () => {
      isShown = false;
      clearInterval(timer);
    };
    // With a network that is back, it is worth another look.
  }, [failure, online]);
}

/** What is shown where no route matches, or where a page failed. */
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

  // A new page would interrupt the recording, and is only needed where the failure comes again.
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
        {/* Only what crashed needs a fresh start, and without a network that would end in a page of the browser. */}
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
