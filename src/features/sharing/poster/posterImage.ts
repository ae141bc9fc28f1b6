import { abortableDelay } from '#base/abortable.ts';
import { drawInWebkit, isWebkit } from './drawInWebkit.ts';

/** In pixels. */
export interface PosterSize {
  width: number;
  height: number;
}

const longestWait = 10_000;

/** How many pixels of a saved poster stand for one of its layout. */
export const posterPixelRatio = 3;

const nextFrame = () => new Promise(requestAnimationFrame);

/** Waits for codes and portraits, which come after the poster itself. */
async function partsReady(poster: HTMLElement): Promise<void> {
  const deadline = Date.now() + longestWait;
  while (poster.querySelector('[data-export-pending]')) {
    if (Date.now() > deadline) throw new Error('Poster images are not ready');
    await abortableDelay(50);
  }
}

async function pictureReady(image: HTMLImageElement): Promise<void> {
  try {
    await image.decode();
  } catch {
    await nextFrame();
    await image.decode();
  }
  if (image.naturalWidth === 0) throw new Error('Poster image is unavailable');
}

/** A poster as a PNG: of exactly that size, else three times as large as it is laid out. */
export async function posterImage(poster: HTMLElement, size?: PosterSize): Promise<Blob> {
  const [camera] = await Promise.all([
    import('html-to-image'),
    document.fonts.ready,
    partsReady(poster),
  ]);
  await Promise.all([...poster.querySelectorAll('img')].map(pictureReady));
  const settings = {
    ...size,
    pixelRatio: size ? 1 : posterPixelRatio,
    preferredFontFormat: 'woff2',
    includeQueryParams: true,
    style: { margin: '0' },
    onImageErrorHandler() {
      throw new Error('Poster image could not be embedded');
    },
  };
  const image = await (isWebkit(navigator.userAgent)
    ? drawInWebkit(poster, await camera.toSvg(poster, settings), settings)
    : camera.toBlob(poster, settings));
  if (!image) throw new Error('Poster export failed');
  return image;
}
