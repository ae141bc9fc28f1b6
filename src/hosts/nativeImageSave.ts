/*
 * Saves and shares images through the mobile shell's `AppControl` plugin, or through the browser
 * if the plugin lacks the method. The plugin is looked up for each call and gets the image as
 * Base64 with a cleaned filename.
 */
import { toBase64 } from './base64.ts';
import { saveFile } from './fileDownload.ts';
import { safeFilename } from './filename.ts';
import { getMobilePlugin } from './mobile.ts';

const findControl = (method: 'saveImage' | 'shareImage') => getMobilePlugin('AppControl', [method]);

const dataOf = async (image: Blob) => toBase64(new Uint8Array(await image.arrayBuffer()));

/** Saves an image to the phone's gallery, or as a download if there is no mobile shell. */
export async function saveImageFile(
  image: Blob,
  filename: string,
): Promise<'gallery' | 'download'> {
  const control = findControl('saveImage');
  if (!control) {
    await saveFile(image, filename);
    return 'download';
  }
  await control.saveImage({ data: await dataOf(image), filename: safeFilename(filename) });
  return 'gallery';
}

export const hasNativeImageShare = (): boolean => findControl('shareImage') !== undefined;

const browserShares = (file: File): boolean => navigator.canShare?.({ files: [file] }) ?? false;

/**
 * Can be asked before the image exists: an empty PNG file with the same name stands in for it.
 */
export const canShareImage = (filename: string): boolean =>
  hasNativeImageShare() || browserShares(new File([], filename, { type: 'image/png' }));

export async function shareImageFile(file: File, title: string): Promise<void> {
  const control = findControl('shareImage');
  if (control) {
    await control.shareImage({
      data: await dataOf(file),
      filename: safeFilename(file.name),
      title,
    });
    return;
  }
  // Checked again with the real file, since callers may not have asked `canShareImage` first.
  if (!browserShares(file)) throw new Error('file sharing unavailable');
  await navigator.share({ title, files: [file] });
}
