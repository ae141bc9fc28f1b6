import { announceNewMoment } from '#models/moments/newMoments.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { loadRecordingUploadRecoverySource } from '../copies/source.ts';
import { downloadRecordingLocalCopy } from './downloadRecordingLocalCopy.ts';
import { uploadRecordingRecoveryItem } from './uploadRecordingRecoveryItem.ts';

/** What the user can do with a recording that waits on this device, and is told of it. */
export function useRecoveryActions() {
  const { t } = useTranslation();
  const showToast = useToast();
  return {
    /** Fails as the upload does. */
    async upload(item: RecordingUploadRecoveryItem): Promise<void> {
      try {
        const result = await uploadRecordingRecoveryItem(item);
        if (result === 'skipped') return;
        // It may be a moment of its own, which nobody has seen yet.
        if (result === 'uploaded') announceNewMoment();
        showToast(t(`recordingRecovery.${result}`), result === 'uploaded' ? 'success' : 'info');
      } catch (failure) {
        console.error('Recording upload retry failed', failure);
        throw failure;
      }
    },
    /** Fails with a sentence for the user. */
    async download(file: File | undefined): Promise<void> {
      if (!file?.size) throw new Error(t('recordingRecovery.unavailable'));
      const path = await downloadRecordingLocalCopy(file);
      if (path) showToast(t('timeline.queue.savedTo', { path }), 'success');
    },
  };
}

export const recoveryFile = async ({
  recoveryId,
}: RecordingUploadRecoveryItem): Promise<File | undefined> =>
  (await loadRecordingUploadRecoverySource(recoveryId))?.file;
