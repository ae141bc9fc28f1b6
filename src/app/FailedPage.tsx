import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isChunkLoadError } from '#base/chunkReload.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useTranslation } from '#i18n/texts.ts';
import { RefreshCwIcon } from '#ui/icons/icons.ts';
import { RouteErrorPage } from '#ui/page/RouteErrorPage.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { HomeLink } from './HomeLink.tsx';

const siteCheckMs = 2000;

/** The path that was last reopened automatically. Prevents an endless loop if the page fails again. */
let reopenedPath: string | undefined;

/** Reopens a page that couldn't be loaded, as soon as the site is reachable. */
function useOpeningOnceOnline(failure: unknown, online: boolean): void {
  const navigate = useNavigate();
  const location = useLocation();
  const open = useEffectEvent(() => {
    if (reopenedPath === location.pathname) return;
    reopenedPath = location.pathname;
    void navigate(location, { replace: true, state: location.state });
  });
  useEffect(() => {
    if (!failure) return undefined;
    let isShown = true;
    const timer = setInterval(async () => {
      const isReached = await isSiteReachable();
      if (!isReached) reopenedPath = undefined;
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

/** Shown after an error in a page, or if its code could not be loaded. */
export function FailedPage({ failure }: { failure: unknown }) {
  const { t } = useTranslation();
  const location = useLocation();
  const navigate = useNavigate();
  const isRecording = useMicrophoneUse(({ busy }) => busy);
  const online = useOnlineState();
  const showToast = useToast();
  const [retrying, setRetrying] = useState(false);
  useEffect(() => {
    if (failure) reportUnexpectedError(failure, 'fatal');
  }, [failure]);

  const isUnfetched = isChunkLoadError(failure);
  useOpeningOnceOnline(isUnfetched && failure, online);

  // A reload would interrupt the recording. So first render a page again, and reload only if it fails once more.
  const mayReload = !isRecording || location.state?.isOpenedAgain === true;

  async function retry(): Promise<void> {
    if (!mayReload) {
      const state = { ...location.state, isOpenedAgain: true };
      return navigate(location, { replace: true, state });
    }
    setRetrying(true);
    if (await isSiteReachable()) {
      window.location.reload();
      return;
    }
    setRetrying(false);
    showToast(t('common.networkError'), 'error');
  }

  return (
    <RouteErrorPage missing={false}>
      <HomeLink
        state={mayReload ? undefined : { isOpenedAgain: true }}
        // Reload only after a crash. Without a network, a reload would end on the browser's own error page.
        reloadDocument={mayReload && online && !isUnfetched}
      />
      <Button variant="secondary" disabled={!online} loading={retrying} onClick={retry}>
        <RefreshCwIcon size={16} />
        {t(online ? 'common.retry' : 'common.offlineTitle')}
      </Button>
    </RouteErrorPage>
  );
}
