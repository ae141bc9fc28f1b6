import { type RefObject, useState } from 'react';
import { sanitizeFileName } from '#records/export/textDocument.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { hasNativeImageShare, shareImageFile } from '#hosts/nativeImageSave.ts';
import { useTranslation } from '#texts/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import {
  recordContentAction,
  recordContentFailure,
  recordMomentShared,
} from '#transport/telemetry/behaviorAnalytics.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { shareApi } from '../api.ts';
import { posterImage } from './posterImage.ts';

interface Poster {
  element: RefObject<HTMLElement | null>;
  momentId: number;
  title: string;
  quote: string;
  /** Of the link on the poster, if it was made for it. */
  token?: string;
}

export const canSharePosters = (): boolean => hasNativeImageShare() || 'share' in navigator;

/** Gives the picture to another application; false when none can take it. */
async function shareFile(file: File, { title, quote }: Poster): Promise<boolean> {
  const files = [file];
  if (hasNativeImageShare()) await shareImageFile(file, title);
  else if (navigator.canShare?.({ files })) await navigator.share({ title, text: quote, files });
  else return false;
  return true;
}

function recordShare({ momentId, token }: Poster): void {
  recordMomentShared(momentId, 'system');
  recordContentAction(momentId, 'share', 'long_image', 'succeeded');
  if (token) shareApi.recordExternalShare(momentId, 'poster', token).catch(() => {});
}

/** Makes a picture of a poster, to be saved or shared, one at a time. */
export function usePosterExport(poster: Poster) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [isWorking, run] = useOneAtATime();
  const [work, setWork] = useState<'save' | 'share'>('save');
  const { element, momentId, title } = poster;
  const name = title ? sanitizeFileName(title) : 'Vorlane';
  const save = (image: Blob) => saveFile(image, `${name}-${t('quotePoster.filename')}.png`);

  return {
    working: isWorking ? work : undefined,
    save: () =>
      run(async () => {
        setWork('save');
        try {
          await save(await posterImage(element.current!));
        } catch (failure) {
          recordContentFailure(momentId, 'export', 'long_image', failure);
          report(failure, undefined, { message: t('detail.exportFailed') });
        }
      }),
    share: () =>
      run(async () => {
        setWork('share');
        try {
          const image = await posterImage(element.current!);
          const file = new File([image], `${name}.png`, { type: 'image/png' });
          if (await shareFile(file, poster)) recordShare(poster);
          else await save(image);
        } catch (failure) {
          recordContentFailure(momentId, 'share', 'long_image', failure);
          if (!isAbortError(failure))
            report(failure, undefined, { message: t('detail.shareFailed') });
        }
      }),
  };
}
