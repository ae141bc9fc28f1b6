import { drawPictures } from '../drawPictures.ts';
import { drawPersona, personaCodes } from './persona.ts';
import { styles } from './styles.ts';

/**
 * The size in pixels. The client shows the pictures at half this size, so that they are sharp on high-resolution
 * screens.
 */
const size = [640, 640] as const;

/** Draws the pictures of all personas, in the styles that are given as arguments, or else in all styles. */
const named = process.argv.slice(2);
for (const [name, style] of Object.entries(styles)) {
  if (named.length > 0 && !named.includes(name)) continue;
  // Grain makes the files large, but also hides the losses of a low quality.
  const quality = style.rules ? 0.72 : 0.88;
  await drawPictures(
    `images/persona/${name}`,
    personaCodes.map((code) => ({
      path: `${code}.webp`,
      size,
      svg: drawPersona(code, style),
      quality,
    })),
  );
}
