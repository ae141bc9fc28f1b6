import { completeRecordingLocalRecoveryGuard } from '#features/recorderState/localCommits.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useTranslation } from '#i18n/texts.ts';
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

/** What the user can do with a recording that waits on this device, and is told of it. */
export function useRecoveryActions() {
  const { t } = useTranslation();
  const showToast = useToast();

  /** Fails with a sentence for the user. */
  async function downloadFile(file: File | undefined): Promise<void> {
    if (!file?.size) throw new Error(t('recordingRecovery.unavailable'));
    const path = await downloadRecordingLocalCopy(file);
    if (path) showToast(t('timeline.queue.savedTo', { path }), 'success');
  }

  return {
    /** Fails as the upload does. */
    async upload(item: Item): Promise<void> {
      // The list shows how far it is.
      if (item.isDesktopFile) return (await desktopFiles()).retry(item.id);
      try {
        const { sendItem } = await import('../sending/sendNow.ts');
        const outcome = await sendItem(item);
        if (!outcome) return;
        // It may be a moment of its own, which nobody has seen yet.
        if (outcome === 'SAVED') announceNewMoment();
        showToast(t(messages[outcome]), outcome === 'SAVED' ? 'success' : 'info');
      } catch (failure) {
        console.error('Recording upload retry failed', failure);
        throw failure;
      }
    },
    async remove({ id, isDesktopFile }: Item): Promise<void> {
      if (isDesktopFile) return (await desktopFiles()).deleteJob(id);
      const { deleteRecording } = await import('../sending/forgetRecording.ts');
      await deleteRecording(id);
      completeRecordingLocalRecoveryGuard(id);
    },
    downloadFile,
    download: async (item: Item): Promise<void> => downloadFile(await fileOf(item)),
  };
}
