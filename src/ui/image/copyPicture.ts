import { toPng } from './toPng.ts';

/** Puts a picture on the clipboard. It is loaded only where the browser lets pictures be copied. */
export async function copyPicture(load: () => Promise<Blob>): Promise<void> {
  if (!navigator.clipboard?.write || !('ClipboardItem' in globalThis))
    throw new Error('This browser cannot copy pictures');
  // The clipboard opens for a moment after the click only, so it gets the picture as a promise.
  const png = load().then((picture) => toPng(picture));
  await Promise.all([png, navigator.clipboard.write([new ClipboardItem({ 'image/png': png })])]);
}
