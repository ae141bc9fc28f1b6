/*
 * Draws the mascot pictures, then writes the talking animation as JSON to its own path below
 * `public/skins`.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { drawPictures } from '../drawPictures.ts';
import { mascotPictures, talkingAnimation } from './mascot.ts';

/** Draws the pictures of all skins. */
await drawPictures('skins', mascotPictures);
writeFileSync(
  join(import.meta.dirname, '../../public/skins', talkingAnimation.path),
  JSON.stringify(talkingAnimation.content),
);
