import { abortableDelay } from '#base/abortable.ts';
import { nextFrame } from '#base/nextFrame.ts';
import { createCanvas, decodeImage, encodeCanvas } from '#ui/image/pictures.ts';

const isWebkit = (userAgent: string): boolean =>
  /AppleWebKit\//.test(userAgent) && !/(Chrome|Chromium|Edg)\//.test(userAgent);

const imageType = 'data:image/svg+xml;charset=utf-8,';

/** Replaces the images in the SVG with decoded PNGs, because WebKit leaves out other images when it draws an SVG. */
async function embedPictures(drawing: Document, shown: HTMLImageElement[]): Promise<void> {
  const copies = [...drawing.querySelectorAll('img')];
  if (copies.length !== shown.length) throw new Error('Poster images changed during export');
  const canvas = createCanvas(0, 0);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Canvas unavailable');
  for (const [index, copy] of copies.entries()) {
    const image = shown[index]!;
    if (!image.src.startsWith('data:image/png;')) {
      canvas.width = image.naturalWidth;
      canvas.height = image.naturalHeight;
      context.drawImage(image, 0, 0);
      copy.setAttribute('src', canvas.toDataURL('image/png'));
    }
    copy.removeAttribute('srcset');
    copy.setAttribute('decoding', 'sync');
    copy.setAttribute('loading', 'eager');
  }
  await Promise.all(copies.map((copy) => decodeImage(copy.getAttribute('src')!)));
}

interface Drawing {
  width?: number;
  height?: number;
  pixelRatio: number;
}

/** Draws the SVG of an element to a canvas. Draws it twice, because WebKit leaves out some parts the first time. */
async function drawInWebkit(
  element: HTMLElement,
  address: string,
  { width = element.offsetWidth, height = element.offsetHeight, pixelRatio }: Drawing,
): Promise<Blob | null> {
  const text = decodeURIComponent(address.slice(address.indexOf(',') + 1));
  const drawing = new DOMParser().parseFromString(text, 'image/svg+xml');
  await embedPictures(drawing, [...element.querySelectorAll('img')]);
  const whole = new XMLSerializer().serializeToString(drawing);
  const image = await decodeImage(imageType + encodeURIComponent(whole));
  const canvas = createCanvas(width * pixelRatio, height * pixelRatio);
  try {
    const context = canvas.getContext('2d');
    if (!context) throw new Error('Canvas unavailable');
    for (let time = 0; time < 2; time += 1) {
      await nextFrame();
      context.clearRect(0, 0, canvas.width, canvas.height);
      context.drawImage(image, 0, 0, canvas.width, canvas.height);
    }
    return await encodeCanvas(canvas, 'image/png');
  } finally {
    // Safari keeps the memory of a canvas for a long time, unless the canvas is empty.
    canvas.width = canvas.height = 0;
  }
}

/** Size in pixels. */
export interface PosterSize {
  width: number;
  height: number;
}

const longestWaitMs = 10_000;

/** Pixels of a saved poster per CSS pixel. */
export const posterPixelRatio = 3;

/** Waits until QR codes and portraits have loaded. They have the attribute `data-export-pending` until then. */
async function partsReady(poster: HTMLElement): Promise<void> {
  const deadline = Date.now() + longestWaitMs;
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

/** Returns a poster as a PNG. Without `size`, the image is three times as large as on the page. */
export async function posterImage(poster: HTMLElement, size?: PosterSize): Promise<Blob> {
  const [htmlToImage] = await Promise.all([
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
    ? drawInWebkit(poster, await htmlToImage.toSvg(poster, settings), settings)
    : htmlToImage.toBlob(poster, settings));
  if (!image) throw new Error('Poster export failed');
  return image;
}
