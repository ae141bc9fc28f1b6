import { createCanvas, decodeImage, encodeCanvas, withObjectUrl } from './pictures.ts';

/** Converts an image to PNG, stretched to the given size. An image that is already a PNG is returned unchanged. */
export async function toPng(picture: Blob, width?: number, height?: number): Promise<Blob> {
  if (picture.type === 'image/png') return picture;
  return withObjectUrl(picture, async (url) => {
    const image = await decodeImage(url);
    const canvas = createCanvas(width ?? image.naturalWidth, height ?? image.naturalHeight);
    const context = canvas.getContext('2d');
    if (!context) throw new Error('Canvas unavailable');
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    const png = await encodeCanvas(canvas, 'image/png');
    if (!png) throw new Error('Image conversion failed');
    return png;
  });
}
