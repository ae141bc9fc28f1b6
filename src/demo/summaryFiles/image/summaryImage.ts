import { saveImageFile } from '#hosts/nativeImageSave.ts';
import { rgbTokenToHex } from '#ui/palette/tokens.ts';
import type { TreePainterHandle } from '#features/summary/tree/attachTreePainter.ts';
import { sanitizeFileName } from '#models/export/textDocument.ts';
import { addBrand } from './brandFrame.ts';
import { embedBriefImages, picturesReady } from './copiedPictures.ts';
import { drawTrees, sharpenTrees } from './copiedTrees.ts';
import { pixelRatioOf } from './pixelRatio.ts';
import { copySummary } from './summaryCopy.ts';
import { unfoldScrolling } from './unfoldScrolling.ts';

const isBroken = (node: HTMLElement): boolean =>
  node instanceof HTMLImageElement && node.complete && node.naturalWidth === 0;

/**
 * The library that creates images of elements. `toBlob` returns a PNG, and `toSvg` the data URL of an SVG that contains
 * the HTML.
 */
type ImageLibrary = typeof import('html-to-image');
type CreateImage<Picture> = (
  imageLibrary: ImageLibrary,
  ...args: Parameters<ImageLibrary['toSvg']>
) => Promise<Picture>;

interface Look {
  /** Adds a header and a footer with the application's name and address. */
  branded: boolean;
  /** Draws the lines of trees as SVG, so that they are sharp at every size. */
  sharp: boolean;
}

async function snapshot<Picture>(
  element: HTMLElement,
  { branded, sharp }: Look,
  createImage: CreateImage<Picture>,
): Promise<Picture> {
  const [imageLibrary] = await Promise.all([
    import('html-to-image'),
    document.fonts.ready,
    picturesReady(element),
  ]);
  const backgroundColor = rgbTokenToHex('--vl-bg');
  const copied = copySummary(element, backgroundColor);
  const { copy, sheet } = copied;
  let painters: ReadonlyMap<Element, TreePainterHandle> = new Map();
  try {
    await embedBriefImages(copy);
    await picturesReady(copy);
    const width = unfoldScrolling(copy);
    painters = await drawTrees(copy);
    if (sharp) sharpenTrees(painters);
    sheet.style.width = `${width}px`;
    if (branded) await addBrand(copied);
    const height = Math.ceil(Math.max(sheet.scrollHeight, sheet.getBoundingClientRect().height));
    if (!width || !height) throw new Error('Summary is not visible');
    return await createImage(imageLibrary, sheet, {
      width,
      height,
      pixelRatio: pixelRatioOf(width, height),
      backgroundColor,
      preferredFontFormat: 'woff2',
      includeQueryParams: true,
      filter: (node) => !isBroken(node),
      onImageErrorHandler: (event) =>
        event instanceof Event && (event.target as Element | null)?.remove(),
    });
  } finally {
    for (const painter of painters.values()) painter.destroy();
    copied.remove();
  }
}

/** Returns a PNG image of a summary. */
export const elementImageBlob = (element: HTMLElement, branded = false): Promise<Blob> =>
  snapshot(element, { branded, sharp: false }, async ({ toBlob }, ...args) => {
    const image = await toBlob(...args);
    if (!image) throw new Error('PNG export failed');
    return image;
  });

/** Returns an SVG image of a summary. The image contains the HTML, and is sharp at every size. */
export const elementSvgBlob = (element: HTMLElement, branded = false): Promise<Blob> =>
  snapshot(element, { branded, sharp: true }, async ({ toSvg }, ...args) => {
    const address = await toSvg(...args);
    const svg = decodeURIComponent(address.slice(address.indexOf(',') + 1));
    return new Blob([svg], { type: 'image/svg+xml;charset=utf-8' });
  });

/** Saves a summary as one long image. */
export async function saveSummaryImage(element: HTMLElement, title: string): Promise<void> {
  await saveImageFile(await elementImageBlob(element, true), `${sanitizeFileName(title)}.png`);
}
