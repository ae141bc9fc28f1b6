/*
 * Builds the SVG pictures of one skin: fruits, sweets, a column of bubbles and two cursors.
 * Helpers return fragments of markup for parts that recur, such as leaves, seeds, berries and
 * highlights, and the fruits combine them on a field of 64 by 64 units around the centre 32, 32.
 * `draw` adds the `svg` element and the common outline only at the end, so the same fragment can
 * serve in pictures of different sizes.
 */
import { around, inFolder } from './stencil.ts';

/**
 * The outline of every shape that sets no stroke of its own.
 */
const syrup = '#a5683f';

/**
 * The group sets no fill, and SVG then fills with black. So open lines need `fill="none"`, and
 * areas without an outline need `stroke="none"`.
 */
const draw = (content: string, width = 64, height = 64) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
    <g stroke="${syrup}" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round">${content}</g>
  </svg>`;

/**
 * Sets no width, so the highlight is as thick as the outlines.
 */
const shine = (path: string) => `<path d="${path}" fill="none" stroke="#fff" opacity=".75"/>`;

/**
 * Turns around `x`, `y`, the point where the leaf begins, so it stays attached there for every
 * angle.
 */
const leaf = (x: number, y: number, turn = 0) =>
  `<path d="M${x} ${y}c4-9 12-11 19-8-2 8-10 12-19 8Z" fill="#8ccf4d" transform="rotate(${turn} ${x} ${y})"/>`;

/** Draws a round slice of a fruit with its segments. */
const citrus = (rind: string, flesh: string) => `
  <circle cx="32" cy="32" r="26" fill="${rind}"/>
  <circle cx="32" cy="32" r="20.5" fill="#fffbe6" stroke="none"/>
  ${around(8, 32, 32, `<path d="M32 29 26.5 16q5.5-4 11 0Z" fill="${flesh}" stroke="${flesh}" stroke-width="2"/>`)}
  ${shine('M11.5 26a21 21 0 0 1 8-11')}`;

/**
 * Places one seed straight above the centre and leaves the rest of the ring to `around`. A
 * distance of 12.5 puts that seed at y = 19.5.
 */
const seeds = (count: number, distance: number, color: string) =>
  around(
    count,
    32,
    32,
    `<ellipse cx="32" cy="${32 - distance}" rx="1.5" ry="2.6" fill="${color}" stroke="none"/>`,
  );

/**
 * The highlight follows the radius: for a grape of 8.5, it sits about 2.8 units up and to the left
 * and has a radius of 1.7.
 */
const berry = (x: number, y: number, radius: number, color: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${color}"/>
   <circle cx="${x - radius / 3}" cy="${y - radius / 3}" r="${radius / 5}" fill="#fff" opacity=".75" stroke="none"/>`;

/**
 * Later shapes cover earlier ones, so each fruit goes from the outside in. The watermelon and the
 * pineapple draw part of their outline again at the end, because the flesh and the grid would
 * otherwise lie over it. Very short strokes such as `v.1` in the lychee appear as dots, thanks to
 * the round line ends that `draw` sets. The keys become the names of the pictures.
 */
const fruits: Record<string, string> = {
  watermelon: `
    <path d="M32 4 60 46Q32 67 4 46Z" fill="#5fb648"/>
    <path d="M32 8 55.5 43.5Q32 60 8.5 43.5Z" fill="#f6ffd9" stroke="none"/>
    <path d="M32 8 52.5 40Q32 54 11.5 40Z" fill="#ff6b6b" stroke="none"/>
    <path d="M4 46 32 4 60 46" fill="none"/>
    <path d="M32 20v3.5M25.5 31v3.5M38.5 31v3.5M20 39v2M32 41.5v3M44 39v2" stroke="#4b2418" stroke-width="3.2"/>`,
  lemon: `
    ${leaf(35, 14, -14)}
    <path d="M5 41c1-3 3-4 4-7 4-13 14-20 25-19 8 0 12 2 15 5 3 2 6 1 9 3-1 3-1 5-1 8-1 14-12 24-26 24-8 0-12-3-15-6-4-3-8-4-11-8Z" fill="#ffd93b"/>
    ${shine('M17 32c3-6 7-9 13-10')}`,
  lime: citrus('#7cc23f', '#c7f464'),
  kiwi: `
    <circle cx="32" cy="32" r="26" fill="#a97445"/>
    <circle cx="32" cy="32" r="21.5" fill="#a5d957" stroke="none"/>
    <ellipse cx="32" cy="32" rx="7" ry="8" fill="#f5f9d5" stroke="none"/>
    ${seeds(14, 12.5, '#3c2a17')}`,
  strawberry: `
    <path d="M32 60C19 54 7 39 9 27c2-10 14-12 23-8 9-4 21-2 23 8 2 12-10 27-23 33Z" fill="#ff5a64"/>
    <path d="M20 31v2.5M32 33v2.5M44 31v2.5M25 42v2.5M39 42v2.5M32 51v2" stroke="#ffe9a8"/>
    <path d="M32 19c-4 6-9 7-14 5 1-4 3-7 7-8-4-2-6-4-6-7 6-1 10 1 13 5 3-4 7-6 13-5 0 3-2 5-6 7 4 1 6 4 7 8-5 2-10 1-14-5Z" fill="#7cc23f"/>`,
  blueberry: `
    ${leaf(41, 15, -4)}
    <circle cx="31" cy="36" r="23" fill="#5f8fe6"/>
    <path d="m31 20 3.5 6.5 7-1-3 6.5 5 5-7 1.5-1 7-4.5-5.5-6 3.5.5-7-6.5-3 6-4-1.5-7 6 3.5Z" transform="rotate(8 31 33) translate(6.2 6.6) scale(.8)" fill="#2f4f9c" stroke="none"/>
    ${shine('M13.5 32c1-5 4-9 8-11.5')}`,
  cherry: `
    <path d="M20 42C22 26 30 14 44 7M45 45C46 30 45 18 44 7" fill="none" stroke="#6f9c3a" stroke-width="3.2"/>
    ${leaf(44, 8, 150)}
    ${berry(19, 46, 13, '#f04355')}
    ${berry(46, 48, 12, '#d92f45')}`,
  orange: citrus('#ff9a1f', '#ffb545'),
  peach: `
    ${leaf(33, 15)}
    <path d="M32 15C44 8 58 16 58 33c0 15-13 26-26 26S6 48 6 33C6 16 20 8 32 15Z" fill="#ffb08a"/>
    <path d="M32 15c-7 10-8 24-1 36" fill="none" stroke="#e87f63"/>
    ${shine('M12.5 31c0-5 2-9 6-11')}`,
  pineapple: `
    <path d="M32 22c-8-2-12-7-13-13 5 0 8 2 10 5-1-5 0-9 3-12 3 3 4 7 3 12 2-3 5-5 10-5-1 6-5 11-13 13Z" fill="#7cc23f"/>
    <ellipse cx="32" cy="41" rx="16" ry="20" fill="#ffc83d"/>
    <path d="m19 32 21 26M17 42l14 18M27 22l20 24M45 32 24 58M47 42 33 60M37 22 17 46" fill="none" stroke="#d98a2b" stroke-width="1.6"/>
    <ellipse cx="32" cy="41" rx="16" ry="20" fill="none"/>`,
  grape: `
    <path d="M32 16c0-5 2-9 6-12" fill="none" stroke="#6f9c3a" stroke-width="3.2"/>
    ${leaf(33, 13, 10)}
    ${[
      [18, 24],
      [46, 24],
      [32, 22],
      [25, 36],
      [39, 36],
      [32, 49],
    ]
      .map(([x, y]) => berry(x!, y!, 8.5, '#a56cd8'))
      .join('')}`,
  lychee: `
    ${leaf(33, 12, 6)}
    <circle cx="32" cy="36" r="24" fill="#fdf6e3"/>
    <path d="M8 36a24 24 0 0 1 48 0c-4 5-8 1-12 5s-8-3-12 1-8-4-12 0-8-2-12-6Z" fill="#e8505f"/>
    <path d="M18 27v.1M27 21v.1M38 21v.1M46 28v.1M32 30v.1M22 35v.1M41 35v.1" stroke="#a82f42" stroke-width="3.6"/>`,
  passionfruit: `
    <circle cx="32" cy="32" r="26" fill="#7b3f8f"/>
    <circle cx="32" cy="32" r="20.5" fill="#fbeed6" stroke="none"/>
    <circle cx="32" cy="32" r="16" fill="#ffb92e" stroke="none"/>
    ${seeds(9, 10, '#35241d')}${seeds(4, 3.6, '#35241d')}`,
  coconut: `
    <circle cx="32" cy="32" r="26" fill="#8c5a38"/>
    <path d="M10 40q2 6 5 9M13 18q-3 4-4 8" fill="none" stroke="#d9b08c"/>
    <circle cx="33" cy="31" r="19.5" fill="#fffdf4"/>
    <path d="M20 33a13 11 0 0 0 26 0c-4-3-8 2-13 0s-9-3-13 0Z" fill="#cfeaf5" stroke="none"/>`,
};

/** Draws a wrapped sweet, which reaches about 30 units to each side of its centre. */
const sweet = (x: number, y: number, turn: number, color: string, paper: string) => `
  <g transform="translate(${x} ${y}) rotate(${turn})">
    <path d="M-12 0-29-13q7 13 0 26ZM12 0 29-13q-7 13 0 26Z" fill="${paper}"/>
    <circle r="15" fill="${color}"/>
    <path d="M-5-12q-4 12 0 24M5-12q4 12 0 24" fill="none" stroke="#fff" stroke-width="3.5" opacity=".8"/>
  </g>`;

/**
 * The stick comes first, so that the disc hides its upper end. The spiral consists of half circles
 * with the radii 4, 8, 12 and 16 and a last arc of 20. Since the ends lie on alternating sides,
 * each arc continues the one before without a corner, and the whole line stays inside the disc of
 * radius 25.
 */
const lollipop = `
  <path d="M60 44v46" stroke-width="5"/>
  <circle cx="60" cy="34" r="25" fill="#fdf6e3"/>
  <path d="M60 34a4 4 0 0 1-8 0 8 8 0 0 1 16 0 12 12 0 0 1-24 0 16 16 0 0 1 32 0 20 20 0 0 1-20 20" fill="none" stroke="#ff6b6b" stroke-width="5"/>`;

/**
 * Each entry holds x, y and the radius, for a picture of 64 by 192. No bubble touches an edge: the
 * leftmost ones begin at 7, and the one furthest right ends at 50 + 6 = 56. Keep this when adding
 * one, or it will be cut off. The highlight has the same proportions as in `berry`.
 */
const bubbles = [
  [14, 18, 7],
  [44, 40, 4],
  [26, 70, 10],
  [50, 96, 6],
  [16, 118, 4],
  [38, 142, 8],
  [12, 170, 5],
]
  .map(
    ([x, y, radius]) =>
      `<circle cx="${x}" cy="${y}" r="${radius}" fill="#74b9ff" fill-opacity=".25" stroke="#74b9ff" stroke-width="1.6"/>
       <circle cx="${x! - radius! / 3}" cy="${y! - radius! / 3}" r="${radius! / 5}" fill="#fff" stroke="none"/>`,
  )
  .join('');

/**
 * The fruits are spread first, so a fruit named like one of the later keys, such as `candy`, would
 * be replaced. In `candy` the sweets follow the lollipop and therefore lie in front of its stick.
 * The cursors set their own darker outline and a thinner line, as they are only 28 units wide.
 */
export const fruitfizzPictures = inFolder('fruitfizz', {
  ...Object.fromEntries(Object.entries(fruits).map(([name, fruit]) => [name, draw(fruit)])),
  wrapper: draw(sweet(32, 32, -18, '#ff6b6b', '#ffb3ae')),
  candy: draw(
    `${lollipop}${sweet(33, 70, -16, '#ffa502', '#ffd58a')}${sweet(87, 70, 14, '#74b9ff', '#c3e0ff')}`,
    120,
    90,
  ),
  bubbles: draw(bubbles, 64, 192),
  cursor: draw(
    `<path d="M3 2 24 11.5l-9 3L11.5 24Z" fill="#ff6b6b" stroke="#6e3c22" stroke-width="2"/>
     <path d="m7.5 6.5 8 3.7" fill="none" stroke="#fff" stroke-width="1.8"/>`,
    28,
    28,
  ),
  pointer: draw(
    `<path d="M10 2c1.5 0 2.5 1 2.5 2.5V11l8 2c1.5.4 2.3 1.4 2 3l-1 6c-.3 2-1.5 3-3.5 3h-6c-1.5 0-2.5-.5-3.5-1.7L3.5 17c-1.2-1.5.5-3.5 2.3-2.5l1.7 1V4.5C7.5 3 8.5 2 10 2Z" fill="#fff6e0" stroke="#6e3c22" stroke-width="2"/>
     <circle cx="10" cy="5" r="1.2" fill="#ff6b6b" stroke="none"/>`,
    28,
    28,
  ),
});
