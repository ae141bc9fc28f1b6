/*
 * Shows one recording that is still on this device, with buttons to send or download it. The shown
 * item, the running retry and the network state give an activity, and from that follow the tone,
 * the reason, the button and whether the card may close by itself. A press on the button can send
 * more than the shown recording, because act() then takes the failed ones from the whole list.
 * Closing is kept in local state, so it lasts until the card is mounted anew.
 */
import { useState } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useReadFor } from '#ui/environment/useReadFor.ts';
import { CloudUploadIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { isWithService, type RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { DownloadCopyButton } from './DownloadCopyButton.tsx';
import { concernsUser, isItemFailed, reasonOf } from './queueTotals.ts';
import { useRecoveryActions } from './useRecoveryActions.ts';
import { WaitingCard } from './WaitingCard.tsx';

/**
 * Applies only while nothing requires the card to stay; otherwise useReadFor gets undefined
 * instead of a limit.
 */
const secondsOnPage = 8;

/**
 * Decides the button: "waits" has none, "withService" offers a status check, and "needsUser"
 * offers a retry or, for a question, restoring as new.
 */
type Activity =
  | 'withService'
  | 'sending'
  /** The upload will start by itself. */
  | 'waits'
  | 'needsUser';

/**
 * The order of the checks matters: a recording that is with the service stays "withService" even
 * while a status check runs. A "delayed" one waits when offline, but needs the user when online.
 */
function activityOf(
  { status }: RecordingUploadRecoveryItem,
  isSending: boolean,
  isOnline: boolean,
): Activity {
  if (isWithService(status)) return 'withService';
  if (isSending) return 'sending';
  // If there is a network, but the upload still fails, the user may try again at once.
  const waits = status === 'waiting' || (status === 'delayed' && !isOnline);
  return waits ? 'waits' : 'needsUser';
}

interface RecoveryCardProps {
  shown: RecordingUploadRecoveryItem;
  items: readonly RecordingUploadRecoveryItem[];
  /** Whether the card is part of a page. It then can't be closed. */
  inline: boolean;
}

export function RecoveryCard({ shown, items, inline }: RecoveryCardProps) {
  const { t } = useTranslation();
  const { upload, download } = useRecoveryActions();
  const [isRetrying, run] = useOneAtATime();
  const isOnline = useOnlineState();
  // Nothing sets this back to false, so a closed card returns only with a new key or a new mount.
  const [collapsed, setCollapsed] = useState(false);
  // Whether the recording is only in this page's memory. The card then stays open, and no dialog may cover it.
  const isOnlyInMemory = !shown.durable;
  useDialogTurn(isOnlyInMemory, { urgent: true });
  const isQuestion = shown.status === 'question';
  const isSending = shown.uploading || isRetrying;
  const activity = activityOf(shown, isSending, isOnline);
  // A running attempt may still fail, and the user has to see that.
  const isUndecided = isRetrying || activity === 'sending';
  // While a status check runs, the activity is still "withService", so isRetrying is what keeps
  // the card open then.
  const stays = inline || isQuestion || isOnlyInMemory || isUndecided || isMiniProgram();
  const card = useReadFor(stays ? undefined : secondsOnPage, () => setCollapsed(true));
  // This return has to come after all hooks, because React needs the same hooks in the same order
  // on each render.
  if (collapsed) return null;

  const isCalm = activity === 'withService' || (activity === 'waits' && !isOnlyInMemory);
  const reason = isCalm || activity === 'sending' ? undefined : reasonOf(shown);
  // One failed, one processing and one stored recording that waits while online give a count of 1:
  // the second is with the service, and the third doesn't concern the user.
  const waiting = items.filter(
    (item) => concernsUser(item, isOnline) && !isWithService(item.status),
  );

  function title(): string {
    if (shown.status === 'inParts') return t('recordingRecovery.resuming');
    if (shown.status === 'processing') return t('recordingRecovery.processing');
    return t('recordingRecovery.title', { count: waiting.length });
  }
  function buttonLabel(): string {
    if (activity === 'withService') return t('recordingRecovery.checkStatus');
    if (activity === 'sending') return t('recordingRecovery.uploading');
    return t(isQuestion ? 'recordingRecovery.restoreAsNew' : 'common.retry');
  }
  async function act(): Promise<void> {
    // A question needs the user's consent for that one recording, and a recording with the service
    // isn't in the waiting list, so both are handled alone.
    const isAlone = isQuestion || isWithService(shown.status);
    // If the shown recording has failed, it is in this list too. Questions are left out, because a
    // press on "retry" for another recording is no consent to restore them as new.
    const failed = waiting.filter(
      (item) => isItemFailed(item, false) && item.status !== 'question',
    );
    // Ignore failures here, because each recording shows its own.
    await Promise.allSettled((isAlone ? [shown] : failed).map(upload));
  }

  return (
    <WaitingCard
      ref={card}
      role={isCalm ? 'status' : 'alert'}
      aria-live="polite"
      // The page doesn't move down to make room for a card that closes by itself.
      data-passing={stays ? undefined : ''}
      isCalm={isCalm}
      actions={
        <DownloadCopyButton disabled={shown.sizeBytes === 0} onDownload={() => download(shown)} />
      }
      onPutAway={inline ? undefined : () => setCollapsed(true)}
    >
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-2">
        <div className="min-w-0 flex-1 basis-[11rem] py-1">
          <p className="font-medium text-ink">{title()}</p>
          {activity === 'waits' && !isOnline && (
            <p className="text-muted">{t('common.offlineAutoRetry')}</p>
          )}
          {reason && <p className="text-muted">{reason}</p>}
          {isOnlyInMemory && (
            <p className="text-danger">{t('errors.recordingRecoveryStorageFailed')}</p>
          )}
        </div>
        {activity !== 'waits' && (
          <Button
            size="sm"
            variant={activity === 'withService' ? 'secondary' : 'primary'}
            loading={isSending}
            onClick={() => void run(act)}
          >
            {activity === 'withService' ? (
              <AnimatedIcon kind="refresh" size={14} />
            ) : (
              <CloudUploadIcon size={14} />
            )}
            {buttonLabel()}
          </Button>
        )}
      </div>
    </WaitingCard>
  );
}
