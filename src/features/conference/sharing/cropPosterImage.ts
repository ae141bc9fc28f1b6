import { type CropArea, cropAreaToSource } from '#ui/image/cropAreaToSource.ts';
import { createCanvas } from '#ui/image/pictures.ts';
import { contextOf, loadPosterImage, toPngBlob } from './posterCanvas.ts';

/** Cuts an area out of a picture, and returns it in the size of a poster's background. */
export async function cropPosterImage(imageUrl: string, crop: CropArea): Promise<File> {
  const image = await loadPosterImage(imageUrl);
  const { x, y, width, height } = cropAreaToSource(crop, image.naturalWidth, image.naturalHeight);
  const canvas = createCanvas(1600, 900);
  const context = contextOf(canvas);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, x, y, width, height, 0, 0, canvas.width, canvas.height);
  return new File([await toPngBlob(canvas)], 'conference-poster.png', { type: 'image/png' });
}
