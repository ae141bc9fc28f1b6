/*
 * Turns a quote poster on the page into a PNG and hands it to the native app, the browser's share
 * menu or a download. The hook leaves the drawing to `usePosterWork`, which lets one export run at
 * a time and gives the picture or the failure to the callbacks set here. Successful shares and
 * failures of both kinds go to telemetry.
 */
import type { RefObject } from 'react';
import { saveFile } from '#hosts/fileDownload.ts';
import { hasNativeImageShare, shareImageFile } from '#hosts/nativeImageSave.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sanitizeFileName } from '#models/export/textDocument.ts';
import { shareApi } from '#models/shares/api.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import {
  recordContentAction,
  recordContentFailure,
  recordMomentShared,
} from '#transport/telemetry/behaviorAnalytics.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { usePosterWork } from './usePosterWork.ts';

interface Poster {
  element: RefObject<HTMLElement | null>;
  momentId: number;
  title: string;
  quote: string;
  /** Token of the link on the poster. Undefined if the link was not created for this poster. */
  token?: string;
}

export const canSharePosters = (): boolean => hasNativeImageShare() || 'share' in navigator;

/** Passes the picture to another application. Returns false if the browser can't share files. */
async function shareFile(file: File, { title, quote }: Poster): Promise<boolean> {
  // The same list is checked and then shared, because `canShare` answers for these files and not
  // for sharing in general.
  const files = [file];
  if (hasNativeImageShare()) await shareImageFile(file, title);
  else if (navigator.canShare?.({ files })) await navigator.share({ title, text: quote, files });
  else return false;
  return true;
}

/**
 * Runs only after `shareFile` returned true, so a picture that was saved instead doesn't count as
 * a share.
 */
function recordShare({ momentId, token }: Poster): void {
  recordMomentShared(momentId, 'system');
  recordContentAction(momentId, 'share', 'long_image', 'succeeded');
  // Nobody waits for this report and its failure is dropped, since the picture has already been
  // shared.
  if (token) shareApi.recordExternalShare(momentId, 'poster', token).catch(() => {});
}

/** Saves or shares the poster of a quote as a picture. */
export function usePosterExport(poster: Poster) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const { element, momentId, title } = poster;
  const { working, withImage } = usePosterWork(element);
  // An empty title gives "Vorlane.png" for a shared file, while a saved one also gets the
  // translated suffix.
  const name = title ? sanitizeFileName(title) : 'Vorlane';
  const save = (image: Blob) => saveFile(image, `${name}-${t('quotePoster.filename')}.png`);

  return {
    working,
    save: () =>
      withImage('save', save, (failure) => {
        recordContentFailure(momentId, 'export', 'long_image', failure);
        report(failure, { message: t('detail.exportFailed') });
      }),
    share: () =>
      withImage(
        'share',
        async (image) => {
          const file = new File([image], `${name}.png`, { type: 'image/png' });
          if (await shareFile(file, poster)) recordShare(poster);
          else await save(image);
        },
        (failure) => {
          recordContentFailure(momentId, 'share', 'long_image', failure);
          // Closing the browser's share menu rejects with an abort error. It is recorded like
          // other failures, but the user sees no message.
          if (!isAbortError(failure)) report(failure, { message: t('detail.shareFailed') });
        },
      ),
  };
}
