import { drawPictures } from '../drawPictures.ts';
import { mascotPictures } from './mascot.ts';

/** Draws the pictures of all skins. */
await drawPictures('skins', mascotPictures);
