import { useCallback } from 'react';
import { t } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentProcessingNotice } from './useMomentProcessingNotice.ts';

/**
 * Returns a function that waits for the processing of a moment and shows its result in a toast. The function resolves
 * to whether there is a new summary.
 */
export function useProcessingToast() {
  const show = useToast();
  const notify = useMomentProcessingNotice();
  return useCallback(
    async (momentId: number, work: Promise<boolean>): Promise<boolean> => {
      try {
        if (await work) {
          notify();
          return true;
        }
        const { findRecordingOfMoment } = await import('#features/upload/copies/copyCache.ts');
        if (findRecordingOfMoment(momentId) !== undefined)
          show(t('recordingRecovery.resuming'), 'info');
        return false;
      } catch (failure) {
        notify(failure, t('errors.summaryFailed'));
        return false;
      }
    },
    [show, notify],
  );
}
