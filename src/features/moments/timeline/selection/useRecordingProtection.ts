import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { recordingMomentId } from '../recordingMomentId.ts';

/** Refuses to delete what is being recorded, and tells why. */
export function useRecordingProtection(): (momentId: number) => boolean {
  const { t } = useTranslation();
  const show = useToast();
  return (momentId) => {
    if (recordingMomentId() !== momentId) return false;
    show(t('timelineSelection.recordingProtected'), 'info');
    return true;
  };
}
