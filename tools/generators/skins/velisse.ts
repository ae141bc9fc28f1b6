/*
 * Builds the ornaments and cursors of a skin as SVG text, keyed by their paths. The ornaments pass
 * through `stencil`, which draws black lines for use as a mask, while the cursors pass through
 * `gilded` and carry their own colours. Larger shapes come from small parts that are turned,
 * mirrored or moved.
 */
import { around, corners, inFolder, stencil } from './stencil.ts';

/**
 * Drawn for the left edge only. The corner adds a copy with x and y swapped, which takes the start
 * at (13, 76) to (76, 13) on the upper edge.
 */
const flourish = `
  <path d="M13 76C10 48 18 28 33 27c11 0 13 13 4 14-6 .5-7-7-2-8"/>
  <path d="M14 60c9-3 15 1 17 9-9 2-15-2-17-9ZM16 46c-6-5-6-12-1-17 6 5 6 11 1 17Z"/>`;

/**
 * The five petals are one path turned around its foot at (72, 60), in steps of 32 degrees. The
 * scrolls mirror each other around x = 72, the middle of the 144 units.
 */
const crown = `
  ${[-64, -32, 0, 32, 64]
    .map(
      (turn) =>
        `<path d="M72 60c-9-12-8-26 0-38 8 12 9 26 0 38Z" transform="rotate(${turn} 72 60)"/>`,
    )
    .join('')}
  <circle cx="72" cy="60" r="5" fill="#000"/>
  <path d="M58 66C38 70 34 50 18 52c-11 2-10 16 0 15 7-1 6-9 0-8M86 66c20 4 24-16 40-14 11 2 10 16 0 15-7-1-6-9 0-8"/>`;

const tendril = `
  <path d="M20 2C2 26 6 42 20 56s14 34 0 50-12 34 2 50"/>
  <path d="M9 30C18 22 28 23 36 31c-9 7-20 7-27-1ZM31 82C22 74 12 75 4 83c9 7 20 7 27-1ZM12 124c9-8 18-7 25 1-8 7-18 7-25-1Z"/>`;

/** A pattern of buds between wavy lines. */
const wallpaper = `
  <path d="M54 0c0 27-54 27-54 54s54 27 54 54c0-27 54-27 54-54S54 27 54 0Z"/>
  ${[
    [54, 54],
    [0, 0],
    [108, 0],
    [0, 108],
    [108, 108],
  ]
    .map(
      ([x, y]) => `<g transform="translate(${x} ${y})">
        <path d="M0 16C-9 6-8-8 0-20 8-8 9 6 0 16ZM-4 13C-16 11-20 1-18-9-9-6-5 1-4 13ZM4 13C16 11 20 1 18-9 9-6 5 1 4 13ZM0 16v8"/>
      </g>`,
    )
    .join('')}`;

/**
 * The fill and line set here are defaults for the content, and a path can override them, as the
 * crease of the cursor does with `fill="none"`.
 */
const gilded = (size: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" width="${size}" height="${size}">
    <g fill="#faf3e7" stroke="#6b4a08" stroke-width="1.8" stroke-linejoin="round" stroke-linecap="round">${content}</g>
  </svg>`;

/**
 * The wallpaper is a tile of 108 units with a bud on each corner. The tile shows just the part of
 * each bud that lies inside, and repeated tiles join these parts into whole buds.
 */
export const velissePictures = {
  ...inFolder('velisse/ornament', {
    ...corners(
      88,
      `<path d="M88 1.5H17A15.5 15.5 0 0 1 1.5 17v71M88 6H21A15 15 0 0 1 6 21v67"/>
       ${flourish}<g transform="matrix(0 1 1 0 0 0)">${flourish}</g>`,
    ),
    crown: stencil(144, 72, crown),
    divider: stencil(
      240,
      20,
      `<path d="M2 10h76M162 10h76M120 2l8 8-8 8-8-8Z"/>
       <path d="M78 10c8-11 24-10 24-1 0 6-9 6-8 0M162 10c-8 11-24 10-24 1 0-6 9-6 8 0"/>`,
    ),
    'edge-h': stencil(24, 12, '<path d="M0 1.5h24M0 6h24"/>'),
    'edge-v': stencil(12, 24, '<path d="M1.5 0v24M6 0v24"/>'),
    halo: stencil(
      96,
      96,
      `<circle cx="48" cy="48" r="34"/><circle cx="48" cy="48" r="30" stroke-dasharray="1 5"/>
       ${around(24, 48, 48, '<path d="M48 9V4"/>')}`,
    ),
    rosette: stencil(
      56,
      56,
      `${around(8, 28, 28, '<ellipse cx="28" cy="15" rx="5.5" ry="11"/>')}<circle cx="28" cy="28" r="4.5" fill="#000"/>`,
    ),
    tendril: stencil(40, 160, tendril),
    wallpaper: stencil(108, 108, wallpaper),
  }),
  ...inFolder('velisse', {
    cursor: gilded(
      28,
      '<path d="M3 2c9 2 15 5 21 10-5 0-8 2-9 4s-1 5-3 8C8 17 5 11 3 2Z"/><path d="M8 7c4 3 6 5 8 9" fill="none" stroke-width="1.2"/>',
    ),
    pointer: gilded(
      28,
      '<path d="M10 2c1.5 0 2.5 1 2.5 2.5V11l8 2c1.5.4 2.3 1.4 2 3l-1 6c-.3 2-1.5 3-3.5 3h-6c-1.5 0-2.5-.5-3.5-1.7L3.5 17c-1.2-1.5.5-3.5 2.3-2.5l1.7 1V4.5C7.5 3 8.5 2 10 2Z"/><path d="M10 21.5h9" stroke="#8a6410"/>',
    ),
  }),
};
