import type { SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import type { LiveShareConnection } from './followLiveShare.ts';

interface LiveShareStatusProps {
  connection: LiveShareConnection;
  view?: SharedLiveView;
  onRetry: () => void;
}

/** How the recording is doing, or why nobody knows. */
export function LiveShareStatus({ connection, view, onRetry }: LiveShareStatusProps) {
  const { t } = useTranslation();
  // Nobody connects to a recording that came to nothing.
  const isOver = view?.state === 'failed' || view?.state === 'cancelled';
  const isInterrupted = connection === 'interrupted' && !isOver;
  const isTold = connection === 'connected' || isOver;
  const state = isTold ? (view?.state ?? 'waiting') : connection;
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
