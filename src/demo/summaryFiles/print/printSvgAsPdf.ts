/*
 * Turns the SVG of a summary back into HTML and prints that on one sheet of matching size. The SVG
 * is parsed, the div in its foreignObject is copied into the hidden page of printPage, and the
 * paper is computed from the SVG's width and height plus margins. Gradients on tinted avatars are
 * replaced by their average colour on the way.
 */
import { pageMargin, printPage } from './printPage.ts';

const millimetresPerPixel = 25.4 / 96;
const highestPage = 5080;

/** Returns the paper size in millimetres for content with a size in pixels. */
export function paperFor(width: number, height: number): string {
  const [across, down] = [width, height].map(
    (pixels) => pixels * millimetresPerPixel + 2 * pageMargin,
  ) as [number, number];
  // The limit includes both margins, so content may be at most 19,063 pixels high: 19,063 × 25.4 /
  // 96 + 36 = 5079.75 mm.
  if (down > highestPage) throw new Error('Summary exceeds the PDF page limit; use SVG');
  return `${across.toFixed(2)}mm ${down.toFixed(2)}mm`;
}

const stylesFor = (paper: string): string => `
  @page { size: ${paper}; margin: ${pageMargin}mm; }
  html, body { margin: 0; padding: 0; }
  *, *::before, *::after {
    -webkit-print-color-adjust: exact !important;
    print-color-adjust: exact !important;
    /* Browsers print shadows as solid bands, which would cover the content beside them. */
    box-shadow: none !important;
    text-shadow: none !important;
  }`;

/** Returns the average colour of a gradient. Undefined if the background contains no colour. */
export function averageColor(background: string): string | undefined {
  // Colours with an alpha value are left out: rgba(...) doesn't match the pattern, and rgb(...)
  // with a fourth number fails the length check.
  const colors = [...background.matchAll(/rgb\(([^)]*)\)/g)]
    .map(([, channels]) => channels!.match(/[\d.]+/g)?.map(Number) ?? [])
    .filter((channels) => channels.length === 3);
  if (colors.length === 0) return undefined;
  // Averages each channel separately. For rgb(0, 0, 0) and rgb(100, 51, 200), the result is
  // rgb(50, 26, 100), because 25.5 is rounded up.
  const average = [0, 1, 2].map((channel) =>
    Math.round(colors.reduce((sum, color) => sum + color[channel]!, 0) / colors.length),
  );
  return `rgb(${average.join(', ')})`;
}

function flattenAvatars(content: Element): void {
  for (const avatar of content.querySelectorAll<HTMLElement>('.vl-avatar--tinted')) {
    const color = averageColor(avatar.style.backgroundImage);
    // The background shorthand also resets the background image, so the gradient disappears. An
    // avatar without a readable colour keeps its background.
    if (color) avatar.style.background = color;
  }
}

/** Prints an SVG image of a summary on a single page, which is as large as the image. */
export async function printSvgAsPdf(title: string, file: Blob): Promise<void> {
  const svg = new DOMParser().parseFromString(await file.text(), 'image/svg+xml').documentElement;
  const content = svg.querySelector('foreignObject > div');
  const [width, height] = ['width', 'height'].map((side) => Number(svg.getAttribute(side))) as [
    number,
    number,
  ];
  // A missing attribute becomes 0 and a value such as "100%" becomes NaN. Both fail these
  // comparisons, so no invalid paper size is computed.
  if (!content || !(width > 0 && width < Infinity) || !(height > 0 && height < Infinity))
    throw new Error('PDF content is unavailable');
  await printPage({
    title,
    width,
    styles: stylesFor(paperFor(width, height)),
    fill(page) {
      // The content belongs to the parsed SVG document, so a deep copy is imported into the page.
      // The avatars are changed in this copy before it is attached.
      const copy = page.importNode(content, true) as HTMLElement;
      copy.style.height = 'auto';
      flattenAvatars(copy);
      page.body.append(copy);
    },
  });
}
