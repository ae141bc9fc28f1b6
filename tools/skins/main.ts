import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../browser.mjs';
import { mascotPictures, talkingAnimation } from './mascot.ts';

const folder = join(import.meta.dirname, '../../public/skins');

function write(path: string, content: string | Buffer): void {
  const file = join(folder, path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
}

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
  write(path, Buffer.from(content));
}
await browser.close();
write(talkingAnimation.path, JSON.stringify(talkingAnimation.content));
