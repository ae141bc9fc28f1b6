/*
 * Prints a picture that is too long for one page by showing the whole picture again on every page,
 * each time shifted up by one more slice and clipped to the slice's height. The slices are built
 * inside the hidden page of printPage, after the picture has been decoded and its size is known.
 */
import { pageMargin, printPage } from './printPage.ts';

// The printable area of an A4 page, in millimetres.
const contentWidth = 174;
/**
 * With margins of 18 mm, an A4 page has 297 - 36 = 261 mm of height, so a slice fits with 1 mm to
 * spare.
 */
const sliceHeight = 260;

const styles = `
  @page { size: A4; margin: ${pageMargin}mm; }
  html, body { margin: 0; padding: 0; }
  div {
    position: relative;
    width: ${contentWidth}mm;
    overflow: hidden;
    break-after: page;
  }
  div:last-child { break-after: auto; }
  img { position: absolute; left: 0; width: 100%; max-width: none; }`;

/** Splits an image into pages. Returns the height of each part in millimetres. */
export function sliceHeights(width: number, height: number): number[] {
  // The picture is scaled to the content width. For 100 × 300 pixels, this gives 522 mm, which is
  // split into 260, 260 and 2 mm.
  const printed = (height / width) * contentWidth;
  return Array.from({ length: Math.ceil(printed / sliceHeight) }, (_, index) =>
    Math.min(sliceHeight, printed - index * sliceHeight),
  );
}

/** Prints a long image on as many pages as necessary. */
export async function printImageAsPdf(title: string, file: Blob): Promise<void> {
  // The address must stay valid while the frame exists, because the copies on the pages load from
  // it too. It is therefore revoked in onRemoved.
  const address = URL.createObjectURL(file);
  await printPage({
    title,
    width: 1,
    styles,
    async fill(page) {
      const picture = page.createElement('img');
      picture.src = address;
      await picture.decode();
      const { naturalWidth, naturalHeight } = picture;
      if (!naturalWidth || !naturalHeight) throw new Error('PDF image is empty');
      const slices = sliceHeights(naturalWidth, naturalHeight).map((height, index) => {
        const slice = page.createElement('div');
        slice.style.height = `${height}mm`;
        const part = picture.cloneNode() as HTMLImageElement;
        part.style.top = `${-index * sliceHeight}mm`;
        slice.append(part);
        return slice;
      });
      page.body.append(...slices);
    },
    onRemoved: () => URL.revokeObjectURL(address),
  });
}
