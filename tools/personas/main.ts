import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { findBrowser } from '../browser.mjs';
import { paintPicture } from '../paintPicture.ts';
import { drawPersona, personaCodes } from './persona.ts';
import { styles } from './styles.ts';

/** In pixels, for a picture of half that size on a fine screen. */
const size = 640;
const folder = join(import.meta.dirname, '../../public/images/persona');

/** Draws the pictures of all personas, in the styles that are named or in all. */
const named = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
for (const [name, style] of Object.entries(styles)) {
  if (named.length > 0 && !named.includes(name)) continue;
  mkdirSync(join(folder, name), { recursive: true });
  for (const code of personaCodes) {
    const picture = await paintPicture(page, drawPersona(code, style), {
      width: size,
      height: size,
      type: 'image/webp',
      // Grain costs much and hides what is lost.
      quality: style.rules ? 0.72 : 0.88,
    });
    writeFileSync(join(folder, name, `${code}.webp`), picture);
  }
}
await browser.close();
