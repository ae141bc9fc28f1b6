/*
 * Wraps loading, drawing and encoding of pictures so that each step either gives a usable result
 * or throws. Callers therefore need no checks for null and can react to a failure in one place,
 * such as the fallback to the default background.
 */
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { encodeCanvas } from '#ui/image/pictures.ts';

const longestWaitMs = 15_000;

/** Loads a picture, possibly from another site, so that a canvas with this picture can still be exported. */
export async function loadPosterImage(address: string): Promise<HTMLImageElement> {
  const image = new Image();
  const loaded = new Promise<HTMLImageElement>((resolve, reject) => {
    image.onload = () => resolve(image);
    image.onerror = () => reject(new Error('Unable to load image'));
  });
  // Has to be set before `src`, which starts the request. Without it, a picture from another site
  // would taint the canvas, and exporting would throw.
  image.crossOrigin = 'anonymous';
  image.src = address;
  const inTime = await withSoftTimeout(loaded, longestWaitMs);
  if (inTime) return inTime;
  image.onload = null;
  image.onerror = null;
  image.src = '';
  throw new Error('Image load timed out');
}

export function contextOf(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Canvas unavailable');
  return context;
}

export async function toPngBlob(canvas: HTMLCanvasElement): Promise<Blob> {
  const png = await encodeCanvas(canvas, 'image/png');
  if (!png) throw new Error('Unable to encode image');
  return png;
}
