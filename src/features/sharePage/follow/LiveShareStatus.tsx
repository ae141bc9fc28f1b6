import { useTranslation } from '#i18n/texts.ts';
import { hasFailed } from '#models/shares/hasFailed.ts';
import type { SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import type { LiveShareConnection } from './followLiveShare.ts';

/** How long a connection may take before the guest reads about it. */
const connectingNoticeDelayMs = 2000;

interface LiveShareStatusProps {
  connection: LiveShareConnection;
  view?: SharedLiveView;
  onRetry: () => void;
}

/** Shows the state of the recording, or of the connection if the state is unknown. */
export function LiveShareStatus({ connection, view, onRetry }: LiveShareStatusProps) {
  const { t } = useTranslation();
  // A recording that has failed or was cancelled needs no connection, so don't show the state of the connection.
  const isOver = hasFailed(view);
  const isInterrupted = connection === 'interrupted' && !isOver;
  // The page reconnects only when the network is back. Until then, `connection` keeps its last value.
  const isConnected = useOnlineState() && connection === 'connected';
  const isConnecting = useLasting(!isConnected && !isOver, connectingNoticeDelayMs);
  const state =
    (isInterrupted && 'interrupted') || (isConnecting && 'connecting') || view?.state || 'waiting';
  return (
    <Notice
      tone={isInterrupted ? 'warn' : 'neutral'}
      icon={
        state === 'recording' && (
          <span className="size-2 rounded-full bg-danger motion-safe:animate-pulse" />
        )
      }
      action={
        isInterrupted && (
          <Button variant="secondary" size="sm" onClick={onRetry}>
            {t('liveShare.retry')}
          </Button>
        )
      }
    >
      <output>{t(`liveShare.${state}`)}</output>
    </Notice>
  );
}
