import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { recordingMomentId } from '../recordingMomentId.ts';

/**
 * Returns a function that tells whether a moment is being recorded and must not be deleted. If so, a message is shown.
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
