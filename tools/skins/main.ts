import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../browser.mjs';
import { paintPicture } from '../paintPicture.ts';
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
  const [width, height] = size;
  const type = `image/${path.split('.').at(-1)}`;
  write(path, await paintPicture(page, svg, { width, height, type, quality: 0.88 }));
}
await browser.close();
write(talkingAnimation.path, JSON.stringify(talkingAnimation.content));
