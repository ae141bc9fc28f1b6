import { recordingMomentId } from '#features/recorderState/recordingMomentId.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns a function that checks whether a moment is being recorded. If so, it shows that the moment can't be deleted.
 */
export function useRecordingProtection(): (momentId: number) => boolean {
  const { t } = useTranslation();
  const show = useToast();
  return (momentId) => {
    if (recordingMomentId() !== momentId) return false;
    show(t('timelineSelection.recordingProtected'), 'info');
    return true;
  };
}
