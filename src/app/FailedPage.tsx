import { useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { isChunkLoadError } from '#base/chunkReload.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { useTranslation } from '#i18n/texts.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { RefreshCwIcon } from '#ui/icons/icons.ts';
import { RouteErrorPage } from '#ui/page/RouteErrorPage.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { HomeLink } from './HomeLink.tsx';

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
        reloadDocument={mayReload && online && !isChunkLoadError(failure)}
      />
      <Button variant="secondary" disabled={!online} loading={retrying} onClick={retry}>
        <RefreshCwIcon size={16} />
        {t(online ? 'common.retry' : 'common.offlineTitle')}
      </Button>
    </RouteErrorPage>
  );
}
