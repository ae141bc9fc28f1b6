import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { useTranslation } from '#i18n/texts.ts';
import { AvatarImageProcessingError, redrawPicture } from '#ui/image/avatarImage.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';

const largest = 10 * 1024 * 1024;

/** Hears in a form of each picture that begins to be stored, and of each that is, or will not be. */
export const PicturesBeingStored = createContext<(more: 1 | -1) => void>(() => {});

/** A picture that is named by its address: an upload gives it to whatever the form has become by then. */
export function usePictureUpload(onChange: (address: string) => void) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [uploading, setUploading] = useState(false);
  const [isRefused, setRefused] = useState(false);
  const running = useRef<AbortController>(undefined);
  const latest = useLatest(onChange);

  function stop(): void {
    running.current?.abort();
    setUploading(false);
  }
  /** What is still being stored does not take the place of what was named or taken out since. */
  function change(address: string): void {
    stop();
    setRefused(false);
    onChange(address);
  }
  useEffect(() => () => running.current?.abort(), []);
  const count = useContext(PicturesBeingStored);
  useEffect(() => {
    if (!uploading) return undefined;
    count(1);
    return () => count(-1);
  }, [uploading, count]);

  async function choose(file: File): Promise<void> {
    const isUsable = file.type.startsWith('image/') && file.size <= largest;
    setRefused(!isUsable);
    if (!isUsable) return;
    stop();
    const { signal } = (running.current = new AbortController());
    setUploading(true);
    try {
      const picture = await redrawPicture(file);
      const { uri } = await momentAssetsApi.uploadMomentAsset(picture, 'image', { signal });
      if (!signal.aborted) latest.current(uri);
    } catch (failure) {
      if (signal.aborted) return;
      if (failure instanceof AvatarImageProcessingError) setRefused(true);
      else report(failure, { message: t('errors.uploadFileFailed') });
    }
    if (!signal.aborted) setUploading(false);
  }
  return { uploading, isRefused, choose: (file: File) => void choose(file), change };
}

export type PictureUpload = ReturnType<typeof usePictureUpload>;
