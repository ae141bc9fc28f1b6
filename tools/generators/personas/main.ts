import { drawPictures } from '../drawPictures.ts';
import { drawPersona, personaCodes } from './persona.ts';
import { styles } from './styles.ts';

/** In pixels, for a picture of half that size on a fine screen. */
const size = [640, 640] as const;

/** Draws the pictures of all personas, in the styles that are named or in all. */
const named = process.argv.slice(2);
for (const [name, style] of Object.entries(styles)) {
  if (named.length > 0 && !named.includes(name)) continue;
  // Grain costs much and hides what is lost.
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
