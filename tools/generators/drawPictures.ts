/*
 * Turns SVG texts into picture files with the renderer of a browser. A single page decodes each
 * SVG, paints it on a canvas and encodes it; the bytes then return to Node, which writes the file.
 * The drawings go through that page one after the other.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../commands/browser.mjs';

export interface Drawing {
  /** The path of the picture. Its ending selects the format. */
  path: string;
  /** The size in pixels. */
  size: readonly [width: number, height: number];
  /**
   * A complete SVG document. It is loaded as an image, so its root needs the `xmlns` attribute.
   */
  svg: string;
  quality?: number;
}

/** Renders drawings, and writes the pictures into a folder below `public/`. */
export async function drawPictures(folder: string, drawings: Iterable<Drawing>) {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage();
  for (const { path, size, svg, quality = 0.88 } of drawings) {
    // The function runs in the page and can't see variables of this module, so everything it needs
    // is passed as an argument. The ending of the path gives the type, and "jpg" becomes
    // `image/jpeg`, the registered name.
    const content = await page.evaluate(
      async ([source, [width, height], type, fineness]) => {
        const image = new Image(width, height);
        image.src = `data:image/svg+xml,${encodeURIComponent(source)}`;
        // Without this wait, the canvas could be painted before the image is ready, and stay
        // empty.
        await image.decode();
        const canvas = new OffscreenCanvas(width, height);
        canvas.getContext('2d')!.drawImage(image, 0, 0, width, height);
        const file = await canvas.convertToBlob({ type, quality: fineness });
        // The result is serialized on its way to Node, so the bytes travel as a plain array of
        // numbers.
        return [...new Uint8Array(await file.arrayBuffer())];
      },
      [svg, size, `image/${path.split('.').at(-1)!.replace('jpg', 'jpeg')}`, quality] as const,
    );
    const file = join(import.meta.dirname, '../../public', folder, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, Buffer.from(content));
  }
  await browser.close();
}
