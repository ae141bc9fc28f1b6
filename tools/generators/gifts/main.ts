/*
 * Wraps each drawing in an SVG document whose visible area is centred on the origin, and has them
 * rendered into `public/images/`.
 */
import { drawPictures } from '../drawPictures.ts';
import { pictures } from './pictures.ts';

/** Draws the pictures of gifts and invitations. */
await drawPictures(
  'images',
  pictures.map(({ path, size, reach, drawing }) => {
    const [width, height] = size;
    // Keeps the proportions of the picture: a reach of 768 at 1536 × 968 pixels gives a height of
    // 484.
    const high = (reach * height) / width;
    const box = [-reach / 2, -high / 2, reach, high].join(' ');
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${box}" width="${width}" height="${height}">${drawing}</svg>`;
    return { path, size, svg };
  }),
);
