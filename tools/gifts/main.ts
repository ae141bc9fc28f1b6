/*
 * Renders each SVG drawing in a browser and stores it as a WebP file below `public/images`, with
 * one page serving all pictures in turn.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../browser.mjs';
import { pictures } from './pictures.ts';

const folder = join(import.meta.dirname, '../../public/images');

/** Draws the pictures of gifts and invitations. */
const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
for (const { file, size, reach, drawing } of pictures) {
  const [width, height] = size;
  // `reach` is the visible width in drawing units, with the origin in the centre. A reach of 100
  // at 400 by 300 pixels gives the box `-50 -37.5 100 75`.
  const high = (reach * height) / width;
  const box = [-reach / 2, -high / 2, reach, high].join(' ');
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${box}" width="${width}" height="${height}">${drawing}</svg>`;
  // This function runs in the page and cannot see variables of Node, so its inputs are passed
  // along.
  const url = await page.evaluate(
    async ([source, across, down]) => {
      const image = new Image(across, down);
      image.src = `data:image/svg+xml,${encodeURIComponent(source)}`;
      await image.decode();
      const canvas = document.createElement('canvas');
      [canvas.width, canvas.height] = [across, down];
      canvas.getContext('2d')!.drawImage(image, 0, 0, across, down);
      return canvas.toDataURL('image/webp', 0.88);
    },
    [svg, width, height] as const,
  );
  const path = join(folder, file);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, Buffer.from(url.split(',')[1]!, 'base64'));
}
await browser.close();
