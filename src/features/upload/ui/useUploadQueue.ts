import { useState } from 'react';
import { completeRecordingLocalRecoveryGuard } from '#features/recorder/localCommits.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { RecordingUploadJob } from '../jobs/records.ts';
import { useRecordingUploadJobStore } from '../jobs/uploadJobStore.ts';
import { deleteRecordingUploadRecovery } from '../copies/complete.ts';
import {
  type RecordingUploadRecoveryItem,
  useRecordingUploadRecoveryNotices,
} from '../copies/notices.ts';
import { isSentElsewhere } from '../copies/records.ts';
import { isItemFailed, needsConsent, queueTotals, reasonOf } from './queueTotals.ts';
import type { RecordingUploadQueueRowProps } from './RecordingUploadQueueRow.tsx';
import { recoveryFile, useRecoveryActions } from './useRecoveryActions.ts';

/** One upload, and what deletes its recording. */
export interface QueueEntry {
  id: string;
  remove: () => Promise<void>;
  row: Omit<RecordingUploadQueueRowProps, 'onDelete'>;
}

async function jobFile({ file, localRecordingId }: RecordingUploadJob): Promise<File | undefined> {
  if (file || !localRecordingId) return file;
  const stored = await getLocalRecordingStore()?.read(localRecordingId);
  if (!stored) return undefined;
  return new File([new Uint8Array(stored.bytes)], stored.filename, { type: stored.mimeType });
}

/** Everything that is on its way into the cloud, and what the user can do about it. */
export function useUploadQueue() {
  const { t } = useTranslation();
  const showToast = useToast();
  const { upload, download } = useRecoveryActions();
  const { jobs, retry, deleteJob } = useRecordingUploadJobStore();
  const items = useRecordingUploadRecoveryNotices((notices) => notices.items);
  const [checked, setChecked] = useState<ReadonlySet<string>>(new Set());

  async function check(item: RecordingUploadRecoveryItem): Promise<void> {
    const { recoveryId, sizeBytes } = item;
    if (checked.has(recoveryId)) return;
    setChecked((before) => new Set(before).add(recoveryId));
    await upload(item).catch(() =>
      showToast(t(sizeBytes > 0 ? 'timeline.queue.retryFailed' : 'errors.uploadFailed'), 'error'),
    );
    setChecked((before) => new Set([...before].filter((id) => id !== recoveryId)));
  }

  function retryLabel(item: RecordingUploadRecoveryItem): string | undefined {
    if (item.partial) return t('miniProgramRecording.restorePartial');
    return needsConsent(item) ? t('recordingRecovery.restoreAsNew') : undefined;
  }

  const entryOfJob = (job: RecordingUploadJob): QueueEntry => ({
    id: job.id,
    remove: () => deleteJob(job.id),
    row: {
      filename: job.filename,
      failed: job.status === 'retryable',
      cause: job.error,
      progress: job.status === 'processing' ? job.progress : undefined,
      uploading: job.status === 'processing',
      processing: false,
      checking: false,
      onDownload: async () => download(await jobFile(job)),
      onRetry: () => retry(job.id),
    },
  });

  const entryOfItem = (item: RecordingUploadRecoveryItem): QueueEntry => {
    const { recoveryId, state } = item;
    const checking = checked.has(recoveryId);
    const isElsewhere = isSentElsewhere(item);
    return {
      id: recoveryId,
      async remove() {
        await deleteRecordingUploadRecovery(recoveryId);
        completeRecordingLocalRecoveryGuard(recoveryId);
      },
      row: {
        filename: item.filename,
        failed: isItemFailed(item, checking),
        cause: reasonOf(item),
        progress: item.uploading || isElsewhere ? item.progress : undefined,
        uploading: item.uploading || isElsewhere || checking,
        processing: state === 'CLOUD_PROCESSING',
        checking,
        onCheckStatus: isElsewhere ? () => void check(item) : undefined,
        retryLabel: retryLabel(item),
        downloadAvailable: item.sizeBytes > 0,
        onDownload: async () => download(await recoveryFile(item)),
        onRetry: () => void check(item),
      },
    };
  };

  const { retryable, ...totals } = queueTotals(jobs, items, checked);
  return {
    ...totals,
    entries: [...jobs.map(entryOfJob), ...items.map(entryOfItem)],
    canRetry: retryable.jobs.length + retryable.items.length > 0,
    retryAll() {
      for (const job of retryable.jobs) retry(job.id);
      for (const item of retryable.items) void check(item);
    },
  };
}

export type UploadQueue = ReturnType<typeof useUploadQueue>;
