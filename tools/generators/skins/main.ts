import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { drawPictures } from '../drawPictures.ts';
import { countryPictures } from './country.ts';
import { blockCursors, cursors } from './cursors.ts';
import { dunhuangDrawings, dunhuangPaintings } from './dunhuang.ts';
import { fruitfizzPictures } from './fruitfizz.ts';
import { inkPictures } from './ink.ts';
import { mascotPictures, talkingAnimation } from './mascot.ts';
import { inFolder } from './stencil.ts';
import { velissePictures } from './velisse.ts';
import { writeVectors } from './writeVectors.ts';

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
writeFileSync(
  join(import.meta.dirname, '../../../public/skins', talkingAnimation.path),
  JSON.stringify(talkingAnimation.content),
);
