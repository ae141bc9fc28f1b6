/*
 * Builds the pictures of one skin in two groups: line drawings, textures and cursors as SVG, and
 * colourful paintings as `Drawing` entries with a path and a pixel size. Ornaments come from one
 * petal shape that is repeated around a centre. The murals stack a wall, clouds, dancers and
 * hills, and take their colours from a `Pigments` set, so day and night share the same shapes.
 * Whatever looks random comes from `dice` with a fixed seed, where the order of the throws decides
 * the result.
 */
import type { Drawing } from '../drawPictures.ts';
import { around, corners, inFolder, stencil } from './stencil.ts';

/** A seated figure in a small niche, which is repeated as a pattern. */
const seated = `
  <path d="M5 46V20a15 15 0 0 1 30 0v26"/>
  <circle cx="20" cy="18" r="9"/>
  <path d="M20 11.5a4 4 0 0 1 4 4c0 2.2-1.2 4-2.5 4.8 5 1 6.5 4.5 7 9.2l4 6c-3 3.5-22 3.5-25 0l4-6c.5-4.7 2-8.2 7-9.2-1.3-.8-2.5-2.6-2.5-4.8a4 4 0 0 1 4-4Z" fill="#000" stroke="none"/>
  <path d="M8 41q12 5 24 0"/>`;

/**
 * Draws two mirrored curves from the base at `from` to the tip at `to`. `width` is the distance of
 * the control points from the axis, and the curve reaches only three quarters of it: with 24, the
 * petal is 36 units wide in total.
 */
const petal = (x: number, from: number, to: number, width: number) =>
  `<path d="M${x} ${from}C${x - width} ${from - (from - to) * 0.3} ${x - width} ${from - (from - to) * 0.7} ${x} ${to}C${x + width} ${from - (from - to) * 0.7} ${x + width} ${from - (from - to) * 0.3} ${x} ${from}Z"/>`;

/**
 * Each ring of petals fits between two circles. The outer petals span the radii 180 - 96 = 84 to
 * 180 - 20 = 160, between the circles of 84 and 164. The next ones span 40 to 80, and the inner
 * ones 8 to 36, just outside the dot of radius 7.
 */
const mandala = `
  <circle cx="180" cy="180" r="176"/><circle cx="180" cy="180" r="164"/>
  ${around(36, 180, 180, '<circle cx="180" cy="10" r="3.5" fill="#000" stroke="none"/>')}
  ${around(16, 180, 180, petal(180, 96, 20, 24))}
  <circle cx="180" cy="180" r="84"/>
  ${around(12, 180, 180, petal(180, 140, 100, 14))}
  <circle cx="180" cy="180" r="40"/>
  ${around(8, 180, 180, petal(180, 172, 144, 9))}
  <circle cx="180" cy="180" r="7" fill="#000"/>`;

/**
 * Starts 50 units above the centre of `flame-halo` at 80, 80, so it stands just outside the circle
 * of radius 48.
 */
const flame = 'M80 30C68 22 70 12 82 2c-1 8 8 11 5 20-1 4-4 7-7 8Z';

/**
 * Returns a generator of random numbers. The same seed gives the same numbers, so the pictures don't change between
 * runs.
 */
function dice(seed: number) {
  let state = seed;
  return (from: number, to: number) => {
    // The seed must not be 0 or a multiple of 2147483647, because the state would then stay 0 and
    // each throw would return `from`. The product stays far below 2 to the power of 53, so it is
    // exact.
    state = (state * 16807) % 2147483647;
    // With the seed 7, the first state is 117649, a fraction of about 0.00005, so the first throw
    // lands almost on `from`.
    return from + (state / 2147483647) * (to - from);
  };
}

/** Draws cracks between random points. The cracks continue across the edges, so that the picture can be repeated. */
function craquelure(): string {
  const throwDice = dice(7);
  const cells = 6;
  const step = 480 / cells;
  // One joint for each cell, stored as an offset within the cell. With cells of 80 units, offsets
  // run from 12 to 68, so joints in neighbouring columns or rows stay at least 24 units apart in
  // that direction.
  const joints = Array.from({ length: cells * cells }, () => [
    throwDice(0.15, 0.85) * step,
    throwDice(0.15, 0.85) * step,
  ]);
  const joint = (column: number, row: number) => {
    // Only the lookup wraps around, not the position. Column -1 takes the offset of column 5 and
    // so lies exactly 480 units to its left. Adding `cells` first is needed because `%` keeps the
    // sign of a negative number.
    const [x, y] = joints[((row + cells) % cells) * cells + ((column + cells) % cells)]!;
    return [column * step + x!, row * step + y!] as const;
  };
  const crack = ([x, y]: readonly [number, number], [toX, toY]: readonly [number, number]) => {
    // Moves the middle off the straight line. The bend depends only on differences, so the copy of
    // a crack at the opposite edge has the same kink.
    const bend = (toX - x + toY - y) / 9;
    const middle = `${((x + toX) / 2 + bend).toFixed()} ${((y + toY) / 2 - bend).toFixed()}`;
    return `M${x.toFixed()} ${y.toFixed()}L${middle}L${toX.toFixed()} ${toY.toFixed()}`;
  };
  let path = '';
  // Starts one cell before the picture and ends one cell after it, so that a crack across an edge
  // is drawn on both sides.
  for (let row = -1; row <= cells; row++)
    for (let column = -1; column <= cells; column++) {
      const at = joint(column, row);
      // Leaves out some cracks in a fixed pattern. In row 0, column 2 gives 6 % 5 = 1 and loses
      // the crack to the right, and column 1 gives 3 and loses the one downwards. The cell numbers
      // wrap first, so that opposite edges leave out the same cracks.
      const index = (((row + cells) % cells) * 7 + ((column + cells) % cells) * 3) % 5;
      if (index !== 1) path += crack(at, joint(column + 1, row));
      if (index !== 3) path += crack(at, joint(column, row + 1));
    }
  return `<path d="${path}"/>`;
}

/** Draws an uneven surface that can be repeated without a visible seam. */
const rough = (size: number, frequency: string, color: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" width="${size}" height="${size}">
    <filter id="a" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency="${frequency}" numOctaves="3" seed="5" stitchTiles="stitch"/><feColorMatrix values="0 0 0 0 ${color} 1.6 0 0 0 -.5"/></filter>
    <rect width="${size}" height="${size}" filter="url(#a)"/>
  </svg>`;

const cursor = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 28 28" width="28" height="28">
    <g fill="#20546a" stroke="#f6dea8" stroke-width="1.8" stroke-linejoin="round" stroke-linecap="round">${content}</g>
  </svg>`;

/**
 * The colour strings for `rough` fill the middle of a colour matrix: red, green and blue, each
 * separated by the four zeros that begin the next row. A string without these zeros would shift
 * the alpha row. In `pearl-band`, the pearls at 8 and 24 keep their distance of 16 when the band
 * repeats.
 */
export const dunhuangDrawings = inFolder('dunhuang', {
  ...corners(
    72,
    `<path d="M70 3H3v67M70 9H9v61"/>
     <path d="M16 56V36h20V16h20M16 44c10 0 12-6 10-11s-9-3-7 2M44 16c0 10-6 12-11 10s-3-9 2-7"/>`,
  ),
  craquelure: stencil(480, 480, craquelure(), 1.1),
  'flame-halo': stencil(
    160,
    160,
    `<circle cx="80" cy="80" r="48"/><circle cx="80" cy="80" r="40"/>${around(16, 80, 80, `<path d="${flame}"/>`)}`,
  ),
  grain: rough(160, '.9', '.25 0 0 0 0 .18 0 0 0 0 .1'),
  lotus: stencil(
    140,
    70,
    `${[-62, -42, -22, 22, 42, 62]
      .map((turn) => `<g transform="rotate(${turn} 70 62)">${petal(70, 60, 8, 13)}</g>`)
      .join('')}${petal(70, 62, 4, 15)}<path d="M14 64q56 8 112 0"/>`,
  ),
  mandala: stencil(360, 360, mandala),
  'niche-arch': stencil(
    320,
    360,
    `<path d="M14 358V150C14 60 90 40 160 6c70 34 146 54 146 144v208M30 358V152c0-76 66-94 130-124 64 30 130 48 130 124v206"/>
     <path d="M14 150c-12-4-14-20-2-24 9-2 13 10 5 13M306 150c12-4 14-20 2-24-9-2-13 10-5 13"/>`,
    2.2,
  ),
  'pearl-band': stencil(
    32,
    16,
    '<path d="M0 1h32M0 15h32"/><circle cx="8" cy="8" r="4" fill="#000" stroke="none"/><circle cx="24" cy="8" r="4"/>',
  ),
  plaster: rough(320, '.012 .02', '.45 0 0 0 0 .3 0 0 0 0 .16'),
  'thousand-buddha': stencil(40, 48, seated, 1.2),
  cursor: cursor('<path d="M3 2 24 11l-8.5 3.5L12 23Z"/>'),
  pointer: cursor(
    '<path d="M10 2c1.5 0 2.5 1 2.5 2.5V11l8 2c1.5.4 2.3 1.4 2 3l-1 6c-.3 2-1.5 3-3.5 3h-6c-1.5 0-2.5-.5-3.5-1.7L3.5 17c-1.2-1.5.5-3.5 2.3-2.5l1.7 1V4.5C7.5 3 8.5 2 10 2Z"/>',
  ),
});

interface Pigments {
  /**
   * The colours at the top and at the bottom of the gradient.
   */
  wall: [string, string];
  /**
   * One row of hills per entry, from back to front.
   */
  hills: string[];
  /**
   * Needs three entries, because `dancer` reads them by index. The third is painted first, behind
   * the others.
   */
  silk: string[];
  line: string;
  /**
   * Also the colour of the dancers' skin.
   */
  cloud: string;
  /**
   * Fills the disc in `left` and, half transparent, the halo behind each dancer's head.
   */
  disc: string;
}

const day: Pigments = {
  wall: ['#e2cda6', '#c99f6b'],
  hills: ['#3e806a', '#2e4860', '#96602f', '#5d9a83'],
  silk: ['#a82d22', '#3e806a', '#e3b25a'],
  line: '#4a2c18',
  cloud: '#f4e8d2',
  disc: '#c3523a',
};

/**
 * The outlines turn light here, so that they stand out from the dark wall.
 */
const night: Pigments = {
  wall: ['#1c284e', '#2b1a1c'],
  hills: ['#2f6f5e', '#2e4860', '#7a4a26', '#3e806a'],
  silk: ['#c9503f', '#5fae93', '#e3b25a'],
  line: '#f0d9a4',
  cloud: '#7f93ad',
  disc: '#f6dea8',
};

const cloud = (x: number, y: number, scale: number, { cloud: fill, line }: Pigments) => `
  <g transform="translate(${x} ${y}) scale(${scale})" fill="${fill}" stroke="${line}" stroke-width="2">
    <path d="M-60 20c-18 2-18-22 0-22 0-20 28-24 34-8 8-22 44-18 44 6 22-8 34 20 14 26 20 4 50 2 78 14-50 6-140 4-170-16Z"/>
    <path d="M-50 10c12 4 18-12 6-12M-14 12c16 2 22-20 6-22-10 0-10 12-2 12M28 16c12 0 14-14 4-14" fill="none"/>
  </g>`;

/** Draws a flying dancer with long scarves. */
const dancer = (
  x: number,
  y: number,
  scale: number,
  { silk, line, disc, cloud: skin }: Pigments,
) => `
  <g transform="translate(${x} ${y}) scale(${scale} ${Math.abs(scale)})" stroke="${line}" stroke-width="2" stroke-linejoin="round">
    <path d="M-10 20C30-60 90-80 130-50s-10 70 40 80c-60 16-70-30-60-60-30-14-70 20-90 62ZM-30 30c-40 30-30 80 10 100s30 60-10 90c70-20 70-80 30-104s-36-50-8-80Z" fill="${silk[2]}"/>
    <path d="M-6 30c40 4 70 30 110 26s60 20 100 14c-40 30-90 26-130 18S0 78-18 56Z" fill="${silk[0]}"/>
    <path d="M20 50c50 22 100 24 170 34-60 16-130 8-180-12Z" fill="${silk[1]}"/>
    <path d="M-24 22c10-8 24-4 28 8l-14 30c-14 0-22-8-24-18Z" fill="${skin}"/>
    <circle cx="-32" cy="2" r="26" fill="${disc}" fill-opacity=".5"/>
    <path d="M-46 4a14 14 0 1 1 28 0c0 10-6 16-14 16s-14-6-14-16Z" fill="${skin}"/>
    <path d="M-47 0c0-16 30-16 30 0-8-6-20-6-30 0ZM-38-11a7 7 0 1 1 12 0Z" fill="${line}"/>
    <path d="M-34 34c-20 6-34 0-46-14M-8 40c-8 18-28 22-46 16" fill="none" stroke="${skin}" stroke-width="7" stroke-linecap="round"/>
  </g>`;

/** Draws several rows of hills that look like folded cloth. */
function hills({ hills: pigments, line }: Pigments, seed: number): string {
  // A new generator for each call gives the day and the night version of a mural the same hills.
  const throwDice = dice(seed);
  return pigments
    .map((pigment, row) => {
      // Four rows stand at 740, 800, 860 and 920. The picture is 900 high, so only the tops of the
      // front row show.
      const foot = 740 + row * 60;
      let path = `M-40 960V${foot}`;
      // Runs from -40 to at least 460, so that the outlines at the sides lie outside the 420 units
      // of the picture.
      for (let x = -40; x < 460;) {
        const width = throwDice(70, 130);
        const height = throwDice(60, 130);
        // One hill: up to the peak in half the width, then back down to the foot. A width of 100
        // and a height of 90 put the peak 50 to the right and 90 up.
        path += `c${(width * 0.2).toFixed()} ${(-height * 0.3).toFixed()} ${(width * 0.3).toFixed()} ${(-height).toFixed()} ${(width / 2).toFixed()} ${(-height).toFixed()}s${(width * 0.3).toFixed()} ${(height * 0.7).toFixed()} ${(width / 2).toFixed()} ${height.toFixed()}`;
        x += width;
      }
      return `<path d="${path}V960Z" fill="${pigment}" stroke="${line}" stroke-width="2"/>`;
    })
    .join('');
}

/**
 * The hills are painted last, so that they cover clouds that hang too low.
 */
const wall = (pigments: Pigments, content: string, seed: number) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 420 900" width="420" height="900">
    <linearGradient id="wall" x2="0" y2="1"><stop stop-color="${pigments.wall[0]}"/><stop offset="1" stop-color="${pigments.wall[1]}"/></linearGradient>
    <rect width="420" height="900" fill="url(#wall)"/>${content}${hills(pigments, seed)}
  </svg>`;

const left = (pigments: Pigments) =>
  wall(
    pigments,
    `<circle cx="320" cy="110" r="46" fill="${pigments.disc}"/>
     ${cloud(120, 110, 0.9, pigments)}${dancer(130, 260, 1, pigments)}${cloud(280, 560, 0.8, pigments)}${cloud(90, 640, 0.6, pigments)}`,
    11,
  );

/**
 * The negative scale mirrors the first dancer, and `dancer` keeps her upright by using the
 * absolute value for the height. Her scarves trail to the left, since from x = 290 they would
 * leave the picture on the right.
 */
const right = (pigments: Pigments) =>
  wall(
    pigments,
    `${cloud(270, 90, 0.8, pigments)}${dancer(290, 180, -0.9, pigments)}${cloud(110, 440, 0.7, pigments)}
     ${dancer(160, 520, 0.7, pigments)}${cloud(330, 660, 0.6, pigments)}`,
    23,
  );

/**
 * The 20 dots lie at the radius 96 - 14 = 82 and cover 74 to 90, between the inner disc and the
 * rim. `content` should stay within the radius of 70.
 */
const roundel = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 192 192" width="192" height="192">
    <circle cx="96" cy="96" r="94" fill="#7a221e"/>
    ${around(20, 96, 96, '<circle cx="96" cy="14" r="8" fill="#f4e8d2"/>')}
    <circle cx="96" cy="96" r="70" fill="#1c284e" stroke="#e3b25a" stroke-width="4"/>
    <g stroke="#4a2c18" stroke-width="2">${content}</g>
  </svg>`;

/** Pictures with many colours, which are saved as pixels instead of SVG. */
export const dunhuangPaintings: Drawing[] = [
  ...Object.entries({
    'mural-day-a': left(day),
    'mural-day-b': right(day),
    'mural-night-a': left(night),
    'mural-night-b': right(night),
  }).map(([name, svg]): Drawing => ({
    path: `dunhuang/${name}.jpg`,
    size: [420, 900],
    svg,
    quality: 0.7,
  })),
  {
    path: 'dunhuang/roundel-03.png',
    size: [192, 192],
    svg: roundel(
      `<g fill="#e3b25a">${around(8, 96, 96, petal(96, 92, 32, 20))}</g><g fill="#3e806a">${around(8, 96, 96, petal(96, 94, 60, 12))}</g><circle cx="96" cy="96" r="10" fill="#a82d22"/>`,
    ),
  },
  {
    path: 'dunhuang/roundel-09.png',
    size: [192, 192],
    svg: roundel(
      `<g fill="#3e806a">${around(4, 96, 96, petal(96, 96, 30, 34))}</g><g fill="#e3b25a" transform="rotate(45 96 96)">${around(4, 96, 96, petal(96, 96, 38, 20))}</g><circle cx="96" cy="96" r="14" fill="#f4e8d2"/>`,
    ),
  },
];
