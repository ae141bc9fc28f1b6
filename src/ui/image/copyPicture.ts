import { toPng } from './toPng.ts';

/** Copies an image to the clipboard. The image is loaded only if the browser can copy images. */
export async function copyPicture(load: () => Promise<Blob>): Promise<void> {
  if (!navigator.clipboard?.write || !('ClipboardItem' in globalThis))
    throw new Error('This browser cannot copy pictures');
  // Browsers allow access to the clipboard only for a short time after a click. So pass a promise, and don't wait for
  // the image first.
  const png = load().then((picture) => toPng(picture));
  await Promise.all([png, navigator.clipboard.write([new ClipboardItem({ 'image/png': png })])]);
}
