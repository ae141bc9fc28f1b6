/*
 * Shows a card for a refused replay, from which the organizer can save the video as a file or
 * delete it from this device. Both actions start from the replay's manifest. RefusedReplayNotice
 * renders one card for each refused replay in its store, so a card goes for good only when the
 * replay leaves that store.
 */
import { useState } from 'react';
import { useRecoveryActions } from '#features/upload/ui/useRecoveryActions.ts';
import { WaitingCard } from '#features/upload/ui/WaitingCard.tsx';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DownloadIcon } from '#ui/icons/icons.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { readReplayFile } from './replayFile.ts';
import { showUnsentReplays } from './showUnsentReplays.ts';
import { type ConferenceReplayManifest, deleteReplayUploadRecords } from './stagedReplays.ts';

export function RefusedReplayCard({ replay }: { replay: ConferenceReplayManifest }) {
  const { t } = useTranslation();
  const { downloadFile } = useRecoveryActions();
  // Covers reading the stored video and handing it over as a download. Deleting runs inside the
  // confirmation instead.
  const { saving, save } = useSaving();
  const [confirm, question] = useConfirm();
  // Putting the card away changes only this state. The video stays on the device, and a newly
  // mounted card shows it again.
  const [isPutAway, setPutAway] = useState(false);
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on each render.
  if (isPutAway) return null;

  const remove = () =>
    confirm({
      title: t('conference.media.refusedDelete'),
      description: t('conference.media.refusedDeleteHint'),
      confirmLabel: t('common.delete'),
      danger: true,
      action: async () => {
        // The records go first. If that fails, the next step is skipped and the card stays,
        // because the store still lists the replay.
        await deleteReplayUploadRecords(replay.replayUploadId);
        await showUnsentReplays(replay.ownerUserId);
      },
    });
  return (
    <WaitingCard role="alert" onPutAway={() => setPutAway(true)}>
      <div className="grid min-w-0 flex-1 gap-2 py-1">
        <p className="font-medium text-ink">{t('conference.media.refusedTitle')}</p>
        <p className="text-muted">
          {t('conference.media.refusedHint', { time: formatDateTime(replay.startedAtMs) })}
        </p>
        <div className="flex flex-wrap gap-2">
          <Button
            size="sm"
            loading={saving}
            onClick={() => void save(async () => downloadFile(await readReplayFile(replay)))}
          >
            <DownloadIcon size={14} />
            {t('conference.export.video')}
          </Button>
          <Button variant="ghost" size="sm" className="text-danger" onClick={() => void remove()}>
            {t('common.delete')}
          </Button>
        </div>
      </div>
      {question}
    </WaitingCard>
  );
}
