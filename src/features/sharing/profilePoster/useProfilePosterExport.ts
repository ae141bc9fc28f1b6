/*
 * Connects the export of a profile poster to saving and sharing, and tells the user how it went.
 * `usePosterWork` draws the picture at a fixed size and runs one of the two actions at a time, and
 * `working` names the one in progress.
 */
import type { RefObject } from 'react';
import { canShareImage, saveImageFile, shareImageFile } from '#hosts/nativeImageSave.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sanitizeFileName } from '#models/export/textDocument.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { usePosterWork } from '../poster/usePosterWork.ts';

/**
 * With a given size the pixel ratio is 1, so the PNG has exactly these dimensions on every screen.
 */
const size = { width: 1080, height: 1920 };

/** Saves or shares the poster of a profile as a picture. */
export function useProfilePosterExport(
  element: RefObject<HTMLElement | null>,
  name: string,
  onShared?: () => void,
) {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const { working, withImage } = usePosterWork(element, size);
  const filename = `${sanitizeFileName(name)}-${t('profileShare.filename')}.png`;
  // Builds the failure callback for one action. An aborted action ends without a message.
  const reportWith = (message: string) => (failure: unknown) => {
    if (!isAbortError(failure)) report(failure, { message });
  };
  return {
    working,
    canShare: canShareImage(filename),
    save: () =>
      withImage(
        'save',
        async (image) => {
          const savedTo = await saveImageFile(image, filename);
          // The message depends on where the file went: only the gallery confirms a finished save,
          // otherwise a download has merely started.
          const isInGallery = savedTo === 'gallery';
          const messageKey = isInGallery ? 'savedToGallery' : 'downloadStarted';
          show(t(`profileShare.poster.${messageKey}`), 'success');
        },
        reportWith(t('detail.exportFailed')),
      ),
    share: () =>
      withImage(
        'share',
        async (image) => {
          const file = new File([image], filename, { type: 'image/png' });
          await shareImageFile(file, t('profileShare.title'));
          // Reached only if sharing succeeded, since a rejection goes to the failure callback.
          onShared?.();
        },
        reportWith(t('profileShare.poster.shareFailed')),
      ),
  };
}
