import { completeRecordingLocalRecoveryGuard } from '#features/recorderState/localCommits.ts';
import { useTranslation } from '#i18n/texts.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { downloadRecordingLocalCopy } from './downloadRecordingLocalCopy.ts';

type Item = RecordingUploadRecoveryItem;

const messages = {
  SAVED: 'recordingRecovery.uploaded',
  PROCESSING: 'recordingRecovery.finalizing',
  LATER: 'recordingRecovery.resuming',
} as const;

const desktopFiles = async () =>
  (await import('../desktop/uploadJobStore.ts')).useRecordingUploadJobStore.getState();

async function fileOf({ id, isDesktopFile }: Item): Promise<File | undefined> {
  if (isDesktopFile) return (await desktopFiles()).fileOf(id);
  const { readFileOf } = await import('../copies/keepFile.ts');
  return readFileOf(id);
}

/** Returns what the user can do with a recording that waits on this device. Toasts report the results. */
export function useRecoveryActions() {
  const { t } = useTranslation();
  const showToast = useToast();

  return {
    /** Throws if the upload fails. */
    async upload(item: Item): Promise<void> {
      // This only adds the file to the queue, where the user sees its progress.
      if (item.isDesktopFile) return (await desktopFiles()).retry(item.id);
      try {
        const { sendItem } = await import('../sending/sendNow.ts');
        const outcome = await sendItem(item);
        if (!outcome) return;
        // The upload may have created a new moment, so the lists of moments must be loaded again.
        if (outcome === 'SAVED') announceNewMoment();
        showToast(t(messages[outcome]), outcome === 'SAVED' ? 'success' : 'info');
      } catch (failure) {
        console.error('Recording upload retry failed', failure);
        throw failure;
      }
    },
    async remove({ id, isDesktopFile }: Item): Promise<void> {
      if (isDesktopFile) return (await desktopFiles()).deleteJob(id);
      const { deleteRecording } = await import('../sending/deleteRecording.ts');
      await deleteRecording(id);
      completeRecordingLocalRecoveryGuard(id);
    },
    /** Throws an error with a message for the user. */
    async download(item: Item): Promise<void> {
      const file = await fileOf(item);
      if (!file?.size) throw new Error(t('recordingRecovery.unavailable'));
      const path = await downloadRecordingLocalCopy(file);
      if (path) showToast(t('timeline.queue.savedTo', { path }), 'success');
    },
  };
}
