import { drawBrandedQrCode } from '#ui/image/drawQrCode.ts';
import { createCanvas, decodeImage } from '#ui/image/pictures.ts';
import { contextOf, loadPosterImage } from './posterCanvas.ts';

export const defaultBackground = '/conferences/storm-poster-background.png';

/** Default width of the QR code in pixels. The picture in its centre is laid out for this width. */
const grid = 512;

/**
 * Draws a QR code with a picture in its centre. If the picture can't be loaded, the code is drawn without a picture.
 */
export async function renderConferenceQr(
  text: string,
  centrePicture = defaultBackground,
  width = grid,
): Promise<HTMLCanvasElement> {
  const canvas = createCanvas(width, width);
  const context = contextOf(canvas);
  context.drawImage(await decodeImage(await drawBrandedQrCode(text, width)), 0, 0, width, width);
  const picture = await loadPosterImage(centrePicture).catch(() => undefined);
  if (!picture) return canvas;

  const { naturalWidth, naturalHeight } = picture;
  const side = Math.min(naturalWidth, naturalHeight);
  const [left, top] = [(naturalWidth - side) / 2, (naturalHeight - side) / 2];
  context.scale(width / grid, width / grid);
  context.fillStyle = '#ffffff';
  context.fillRect(206, 206, 100, 100);
  context.drawImage(picture, left, top, side, side, 214, 214, 84, 84);
  return canvas;
}
