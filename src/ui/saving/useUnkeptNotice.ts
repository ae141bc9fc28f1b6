import { hasRoomFor } from '#base/hasRoomFor.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Tells whoever adds files that the device has no room to keep them, before the page that holds them can be lost. */
export function useUnkeptNotice(): (files: readonly File[]) => Promise<void> {
  const { t } = useTranslation();
  const show = useToast();
  return async (files) => {
    const total = files.reduce((sum, { size }) => sum + size, 0);
    const isKept = await hasRoomFor(total).catch(() => false);
    if (!isKept) show(t('errors.filesNotKept'), 'warning');
  };
}
