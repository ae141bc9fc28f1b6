import type { TreePainterHandle } from '#features/summary/tree/attachTreePainter.ts';
import { saveImageFile } from '#hosts/nativeImageSave.ts';
import { sanitizeFileName } from '#models/export/textDocument.ts';
import { rgbTokenToHex } from '#ui/palette/tokens.ts';
import { addBrand } from './brandFrame.ts';
import { embedBriefImages, picturesReady } from './copiedPictures.ts';
import { drawTrees, sharpenTrees } from './copiedTrees.ts';
import { pixelRatioOf } from './pixelRatio.ts';
import { copySummary } from './summaryCopy.ts';
import { unfoldScrolling } from './unfoldScrolling.ts';

const isBroken = (node: HTMLElement): boolean =>
  node instanceof HTMLImageElement && node.complete && node.naturalWidth === 0;

/** Converts the data URL of an SVG to a file. */
function svgFile(address: string): Blob {
  const svg = decodeURIComponent(address.slice(address.indexOf(',') + 1));
  return new Blob([svg], { type: 'image/svg+xml;charset=utf-8' });
}

/** Creates an image of a summary. With `branded`, adds a header and a footer with the application's name and address. */
async function snapshot(
  element: HTMLElement,
  format: 'png' | 'svg',
  branded: boolean,
): Promise<Blob> {
  const [{ toBlob, toSvg }] = await Promise.all([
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
    // Draw the trees only now, because their lines depend on the size of all other content.
    const width = unfoldScrolling(copy);
    painters = await drawTrees(copy);
    if (format === 'svg') sharpenTrees(painters);
    sheet.style.width = `${width}px`;
    if (branded) await addBrand(copied);
    const height = Math.ceil(Math.max(sheet.scrollHeight, sheet.getBoundingClientRect().height));
    if (!width || !height) throw new Error('Summary is not visible');

    const settings = {
      width,
      height,
      pixelRatio: pixelRatioOf(width, height),
      backgroundColor,
      preferredFontFormat: 'woff2',
      // Otherwise, the library's cache would mix up pictures whose URLs differ only in the query.
      includeQueryParams: true,
      filter: (node: HTMLElement) => !isBroken(node),
      onImageErrorHandler: (event: Event | string) =>
        event instanceof Event && (event.target as Element | null)?.remove(),
    };
    if (format === 'svg') return svgFile(await toSvg(sheet, settings));
    const image = await toBlob(sheet, settings);
    if (!image) throw new Error('PNG export failed');
    return image;
  } finally {
    for (const painter of painters.values()) painter.destroy();
    copied.remove();
  }
}

/** Returns a PNG image of a summary. */
export const elementImageBlob = (element: HTMLElement, branded = false): Promise<Blob> =>
  snapshot(element, 'png', branded);

/** Returns an SVG image of a summary. The image contains the HTML, and is sharp at every size. */
export const elementSvgBlob = (element: HTMLElement, branded = false): Promise<Blob> =>
  snapshot(element, 'svg', branded);

export async function saveSummaryImage(element: HTMLElement, title: string): Promise<void> {
  await saveImageFile(await elementImageBlob(element, true), `${sanitizeFileName(title)}.png`);
}
