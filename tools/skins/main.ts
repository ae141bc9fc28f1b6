import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../browser.mjs';
import { mascotPictures } from './mascot.ts';

const folder = join(import.meta.dirname, '../../public/skins');

/** Draws the pictures of all skins. */
const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
for (const { path, size, svg } of mascotPictures) {
  const content = await page.evaluate(
    async ([source, [width, height], type]) => {
      const image = new Image(width, height);
      image.src = `data:image/svg+xml,${encodeURIComponent(source)}`;
      await image.decode();
      const canvas = new OffscreenCanvas(width, height);
      canvas.getContext('2d')!.drawImage(image, 0, 0, width, height);
      const file = await canvas.convertToBlob({ type, quality: 0.88 });
      return [...new Uint8Array(await file.arrayBuffer())];
    },
    [svg, size, `image/${path.split('.').at(-1)}`] as const,
  );
  mkdirSync(dirname(join(folder, path)), { recursive: true });
  writeFileSync(join(folder, path), Buffer.from(content));
}
await browser.close();
