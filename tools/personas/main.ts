import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../browser.mjs';
import { drawPersona, personaCodes } from './persona.ts';

/** In pixels, for a picture of half that size on a fine screen. */
const size = 640;
const folder = join(import.meta.dirname, '../../public/images/persona/cute-ink');

/** Draws the pictures of all personas. */
const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
mkdirSync(folder, { recursive: true });
for (const code of personaCodes) {
  const picture = await page.evaluate(
    async ([svg, width]) => {
      const image = new Image(width, width);
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      await image.decode();
      const canvas = new OffscreenCanvas(width, width);
      canvas.getContext('2d')!.drawImage(image, 0, 0, width, width);
      const file = await canvas.convertToBlob({ type: 'image/webp', quality: 0.88 });
      return [...new Uint8Array(await file.arrayBuffer())];
    },
    [drawPersona(code), size] as const,
  );
  writeFileSync(join(folder, `${code}.webp`), Buffer.from(picture));
}
await browser.close();
