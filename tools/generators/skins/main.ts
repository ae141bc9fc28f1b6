/*
 * Running this module writes the artwork of the skins below `public/skins`. Raster drawings go
 * through the awaited `drawPictures`, while vector drawings are merged into one map from path to
 * SVG text for `writeVectors`. The animation of the mascot comes last, as JSON that refers to the
 * mascot pictures by file name.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { drawPictures } from '../drawPictures.ts';
import { countryPictures } from './country.ts';
import { blockCursors, cursors } from './cursors.ts';
import { dunhuangDrawings, dunhuangPaintings } from './dunhuang.ts';
import { fruitfizzPictures } from './fruitfizz.ts';
import { mascotPictures, talkingAnimation } from './mascot.ts';
import { inFolder, stencil } from './stencil.ts';
import { velissePictures } from './velisse.ts';

const root = join(import.meta.dirname, '../../../public/skins');

/** Writes drawings as SVG files, each to its path below `public/skins`. */
function writeVectors(drawings: Record<string, string>) {
  for (const [path, svg] of Object.entries(drawings)) {
    const file = join(root, path);
    mkdirSync(dirname(file), { recursive: true });
    // Removes white space between tags, so `</g>` and `</svg>` on two lines end up side by side.
    // Line breaks inside a tag stay.
    writeFileSync(file, `${svg.replaceAll(/>\s+</g, '><')}\n`);
  }
}

/** Draws a row of mountains that fades into the mist. */
const range = (outline: string, strength: number, id: string) => `
  <linearGradient id="${id}" x2="0" y2="1"><stop offset=".1" stop-opacity="${strength}"/><stop offset="1" stop-opacity="0"/></linearGradient>
  <path d="${outline}" fill="url(#${id})" stroke="none"/>`;

/**
 * Each range needs its own id within the picture, because its fill finds the gradient by that id
 * and the gradient carries the strength.
 */
const inkPictures = inFolder('ink', {
  landscape: stencil(
    900,
    360,
    `${range('M250 330C330 250 380 170 430 160s60 70 100 60 50-130 100-150 70 60 110 90 80 20 160 80v90Z', 0.45, 'far')}
     ${range('M480 350c60-50 90-130 130-140s50 50 80 50 40-120 90-170c30-30 50 20 70 40s30 10 50 20v200Z', 0.75, 'near')}
     ${range('M0 340c60-20 90-60 130-64s60 30 100 34 60-16 120 30Z', 0.4, 'island')}
     <path d="M330 306c14 7 40 7 58-6-5 13-15 18-30 18s-25-4-28-12ZM358 310v-26M358 284c10 4 14 12 12 22" fill="#000" fill-opacity=".7" stroke-width="1.6"/>
     <path d="M190 90q10-10 18 0 8-10 18 0M236 66q7-7 13 0 6-7 13 0M160 122q6-6 11 0 5-6 11 0" stroke-width="2.4"/>`,
  ),
});

/** Draws the pictures of all skins. */
await drawPictures('skins', [...mascotPictures, ...dunhuangPaintings]);
writeVectors({
  ...countryPictures,
  ...inFolder('pink', cursors({ arrow: '#e0277e', hand: '#fff', line: '#06606a' })),
  ...inFolder('holland', blockCursors),
  ...fruitfizzPictures,
  ...inkPictures,
  ...velissePictures,
  ...dunhuangDrawings,
});
// Creates no folder, so the `animations` folder must exist by now.
writeFileSync(
  join(import.meta.dirname, '../../../public/skins', talkingAnimation.path),
  JSON.stringify(talkingAnimation.content),
);
