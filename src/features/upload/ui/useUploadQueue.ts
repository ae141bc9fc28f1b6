/*
 * Turns the upload recovery notices into queue rows with totals and actions. Retrying one row,
 * asking for its status and retrying all run through one function, which marks the id as checking,
 * waits for the upload and then clears the mark. The marks are state of this hook, so a change of
 * them renders the rows and totals anew.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import {
  isWithService,
  type RecordingUploadRecoveryItem,
  useRecordingUploadRecoveryNotices,
} from '../copies/notices.ts';
import { isItemFailed, queueTotals, reasonOf } from './queueTotals.ts';
import type { RecordingUploadQueueRowProps } from './RecordingUploadQueueRow.tsx';
import { useRecoveryActions } from './useRecoveryActions.ts';

/** Recording in the upload queue. */
export interface QueueEntry {
  id: string;
  remove: () => Promise<void>;
  row: Omit<RecordingUploadQueueRowProps, 'onDelete'>;
}

/** Returns the upload queue, and what the user can do with its recordings. */
export function useUploadQueue() {
  const { t } = useTranslation();
  const showToast = useToast();
  const { upload, remove, download } = useRecoveryActions();
  const items = useRecordingUploadRecoveryNotices((notices) => notices.items);
  const [checkingIds, setCheckingIds] = useState<ReadonlySet<string>>(new Set());

  /** Uploads a recording again, or asks whether the service is ready with it. */
  async function check(item: RecordingUploadRecoveryItem): Promise<void> {
    const { id, sizeBytes } = item;
    if (checkingIds.has(id)) return;
    // The updater form lets checks that retryAll starts together each add their id without losing
    // the others, and the new Set makes React see a change.
    setCheckingIds((before) => new Set(before).add(id));
    // A failed upload ends here in a toast, so the mark below is still cleared and callers may
    // drop the promise with void.
    await upload(item).catch(() =>
      showToast(t(sizeBytes > 0 ? 'timeline.queue.retryFailed' : 'errors.uploadFailed'), 'error'),
    );
    setCheckingIds((before) => new Set([...before].filter((each) => each !== id)));
  }

  const entryOf = (item: RecordingUploadRecoveryItem): QueueEntry => {
    const { id, status } = item;
    const checking = checkingIds.has(id);
    const isElsewhere = isWithService(status);
    return {
      id,
      remove: () => remove(item),
      row: {
        filename: item.filename,
        failed: isItemFailed(item, checking),
        cause: checking ? undefined : reasonOf(item),
        progress: item.uploading || isElsewhere ? item.progress : undefined,
        uploading: item.uploading || isElsewhere || checking,
        processing: status === 'processing',
        checking,
        onCheckStatus: isElsewhere ? () => void check(item) : undefined,
        retryLabel: status === 'question' ? t('recordingRecovery.restoreAsNew') : undefined,
        downloadAvailable: item.sizeBytes > 0,
        // Unlike a failed upload, a failed download is not caught here: its error, worded for the
        // user, reaches the row.
        onDownload: () => download(item),
        onRetry: () => void check(item),
      },
    };
  };

  // retryable is taken out of the totals, so callers get only canRetry and retryAll.
  const { retryable, ...totals } = queueTotals(items, checkingIds);
  return {
    ...totals,
    entries: items.map(entryOf),
    canRetry: retryable.length > 0,
    retryAll() {
      for (const item of retryable) void check(item);
    },
  };
}

export type UploadQueue = ReturnType<typeof useUploadQueue>;
