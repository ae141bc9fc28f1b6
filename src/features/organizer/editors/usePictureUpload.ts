/*
 * Checks a chosen picture, redraws it, uploads it and hands over its URL. One `AbortController`
 * stands for the current upload: choosing another picture, setting a URL or unmounting aborts it,
 * and later steps check its signal before they change anything.
 */
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { AvatarImageProcessingError, redrawPicture } from '#ui/image/avatarImage.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';

/**
 * 10,485,760 bytes; a file of exactly this size is still accepted.
 */
const largest = 10 * 1024 * 1024;

/** Lets a form count its running picture uploads: called with 1 when an upload starts, and with -1 when it ends. */
export const PicturesBeingStored = createContext<(more: 1 | -1) => void>(() => {});

/** Uploads a picture and passes its URL to `onChange`. */
export function usePictureUpload(onChange: (address: string) => void) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [uploading, setUploading] = useState(false);
  const [isRefused, setRefused] = useState(false);
  const running = useRef<AbortController>(undefined);
  // The upload may outlast several renders, so its result goes to the newest callback.
  const latest = useLatest(onChange);

  function stop(): void {
    running.current?.abort();
    setUploading(false);
  }
  /** Sets a new URL, and cancels a running upload that would replace it. */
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
    // Also runs on unmount, so each 1 is matched by a -1.
    return () => count(-1);
  }, [uploading, count]);

  async function choose(file: File): Promise<void> {
    const isUsable = file.type.startsWith('image/') && file.size <= largest;
    setRefused(!isUsable);
    if (!isUsable) return;
    stop();
    // The local `signal` belongs to this upload alone, even after `running` points to a newer one.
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
    // After an abort, a newer upload may already have set this state to true.
    if (!signal.aborted) setUploading(false);
  }
  return { uploading, isRefused, choose: (file: File) => void choose(file), change };
}

export type PictureUpload = ReturnType<typeof usePictureUpload>;
