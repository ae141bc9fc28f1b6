import { hasRoomFor } from '#base/hasRoomFor.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns a function that warns the user if the device has no room to store their added files. Such files are lost if
 * the page is closed.
 */
export function useUnkeptNotice(): (files: readonly File[]) => Promise<void> {
  const { t } = useTranslation();
  const show = useToast();
  return async (files) => {
    const total = files.reduce((sum, { size }) => sum + size, 0);
    const isKept = await hasRoomFor(total).catch(() => false);
    if (!isKept) show(t('errors.filesNotKept'), 'warning');
  };
}
