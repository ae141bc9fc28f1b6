import { useState } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { useReadFor } from '#ui/environment/useReadFor.ts';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { CloudUploadIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { isWithService, type RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { DownloadCopyButton } from './DownloadCopyButton.tsx';
import { WaitingCard } from './WaitingCard.tsx';
import { concernsUser, isItemFailed, needsConsent, reasonOf } from './queueTotals.ts';
import { useRecoveryActions } from './useRecoveryActions.ts';

const secondsOnPage = 8;

interface RecoveryCardProps {
  shown: RecordingUploadRecoveryItem;
  items: readonly RecordingUploadRecoveryItem[];
  /** Whether the card is part of a page. It then can't be closed. */
  inline: boolean;
}

export function RecoveryCard({ shown, items, inline }: RecoveryCardProps) {
  const { t } = useTranslation();
  const { upload, download } = useRecoveryActions();
  const [retrying, run] = useOneAtATime();
  const isOnline = useOnlineState();
  const [collapsed, setCollapsed] = useState(false);
  // Whether the recording is only in this page's memory. The card then stays open, and no dialog may cover it.
  const isOnlyHere = !shown.durable;
  useDialogTurn(isOnlyHere, { urgent: true });
  const stays = inline || needsConsent(shown) || isOnlyHere || isMiniProgram();
  const card = useReadFor(stays ? undefined : secondsOnPage, () => setCollapsed(true));
  if (collapsed) return null;

  const manual = items.filter((item) => concernsUser(item, isOnline));
  const isElsewhere = isWithService(shown);
  const busy = shown.uploading || retrying;
  const reason = reasonOf(shown);
  const waits = shown.state === 'WAITING_FOR_NETWORK' && !busy && !(isOnline && reason);
  const goesOnByItself = isElsewhere || (waits && !isOnlyHere);

  function title(): string {
    if (shown.state === 'MULTIPART_UPLOADING') return t('recordingRecovery.resuming');
    if (shown.state === 'CLOUD_PROCESSING') return t('recordingRecovery.processing');
    const left = manual.filter((item) => !isWithService(item));
    return t('recordingRecovery.title', { count: left.length });
  }
  function actionLabel(): string {
    if (isElsewhere) return t('recordingRecovery.checkStatus');
    if (busy) return t('recordingRecovery.uploading');
    if (shown.partial) return t('miniProgramRecording.restorePartial');
    return t(needsConsent(shown) ? 'recordingRecovery.restoreAsNew' : 'common.retry');
  }
  async function act(): Promise<void> {
    const targets =
      needsConsent(shown) || isElsewhere
        ? [shown]
        : manual.filter((item) => isItemFailed(item, false) && !needsConsent(item));
    // Ignore failures here, because each recording shows its own.
    await Promise.allSettled(targets.map(upload));
  }

  return (
    <WaitingCard
      ref={card}
      role={goesOnByItself ? 'status' : 'alert'}
      aria-live="polite"
      data-passing={stays ? undefined : ''}
      isCalm={goesOnByItself}
      actions={
        <DownloadCopyButton disabled={shown.sizeBytes === 0} onDownload={() => download(shown)} />
      }
      onPutAway={inline ? undefined : () => setCollapsed(true)}
    >
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-2">
        <div className="min-w-0 flex-1 basis-[11rem] py-1">
          <p className="font-medium text-ink">{title()}</p>
          {shown.partial && <p className="text-muted">{t('miniProgramRecording.partial')}</p>}
          {waits && !isOnline && <p className="text-muted">{t('common.offlineAutoRetry')}</p>}
          {reason && !busy && !goesOnByItself && <p className="text-muted">{reason}</p>}
          {isOnlyHere && (
            <p className="text-danger">{t('errors.recordingRecoveryStorageFailed')}</p>
          )}
        </div>
        {!waits && (
          <Button
            size="sm"
            variant={isElsewhere ? 'secondary' : 'primary'}
            loading={busy}
            onClick={() => void run(act)}
          >
            {isElsewhere ? (
              <AnimatedIcon kind="refresh" size={14} />
            ) : (
              <CloudUploadIcon size={14} />
            )}
            {actionLabel()}
          </Button>
        )}
      </div>
    </WaitingCard>
  );
}
