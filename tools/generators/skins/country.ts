/*
 * Builds the SVG pictures of one skin: cursors, three cats and a set of plant doodles. Small
 * motifs are drawn around their own origin, `at` places them in larger drawings, and `draw` wraps
 * the result in an `svg` element with a common stroke. The motifs are strings that are put
 * together while the module loads, so a constant must stand above the constants that use it.
 */
import { cursors } from './cursors.ts';
import { around, inFolder } from './stencil.ts';

const twig = '#7fa58f';
const leafGreen = '#b5d6c7';
const rose = '#e2979f';
const blush = '#f6cdd0';
const lilac = '#d4b8e0';
const butter = '#f9e4b7';
const line = '#8a5a63';

/**
 * The group sets no fill and one stroke, so a shape stays hollow unless it names a fill, and a
 * motif with another outline has to set its own `stroke`.
 */
const draw = (width: number, height: number, content: string, stroke = twig) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
    <g fill="none" stroke="${stroke}" stroke-width="2.4" stroke-linecap="round" stroke-linejoin="round">${content}</g>
  </svg>`;

/**
 * SVG applies these transforms from right to left: the content is scaled, then turned around its
 * own origin, then moved. So `x` and `y` give the final place of that origin, whatever the size
 * and the turn. Line widths scale too: 2.4 becomes 1.2 at size 0.5.
 */
const at = (x: number, y: number, size: number, content: string, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size})">${content}</g>`;

/**
 * The leaf starts at its origin, so it stays attached to the stem at `x`, `y` for every `turn`.
 */
const leaf = (x: number, y: number, turn: number, size = 1) =>
  at(x, y, size, `<path d="M0 0c2-12 10-18 24-18C23-6 14 1 0 0Z" fill="${leafGreen}"/>`, turn);

/** Draws a blossom around the origin, about 20 units wide. */
const blossom = (petals = rose) =>
  `<g stroke="${line}" stroke-width="1.4">${around(5, 0, 0, `<path d="M0 0C-8-4-7-13 0-12S8-4 0 0Z" fill="${petals}"/>`)}
   <circle r="3.4" fill="${butter}"/></g>`;

const tulipHead = `<g stroke="${line}"><path d="M-13-16c6 0 8 4 13 10 5-6 7-10 13-10 2 18-2 30-13 30s-15-12-13-30Z" fill="${rose}"/>
  <path d="M0-22c7 8 8 24 0 35-8-11-7-27 0-35Z" fill="${blush}"/></g>`;

/**
 * The stem runs from 108, the lower edge of a doodle, up to 42. The head is placed at 28 and
 * reaches 14 units below its origin, so it ends exactly where the stem does. The second leaf is
 * mirrored to grow to the left.
 */
const tulip = `<path d="M0 108c2-24-2-46 0-66"/>${leaf(0, 100, -22, 1.5)}${at(0, 92, 1, `<g transform="scale(-1 1)">${leaf(0, 0, -22, 1.3)}</g>`)}${at(0, 28, 1, tulipHead)}`;

/**
 * Each row of flowers is one unit wider on both sides than the row above. The centres are at -5
 * and 7 in the first row and at -9 and 11 in the last, which keeps them symmetrical around the
 * stem's tip at x = 1.
 */
const sprig = `<path d="M0 108C3 74-2 44 1 14"/>${leaf(1, 104, -30, 1.1)}
  <g fill="${lilac}" stroke="${line}" stroke-width="1.4">${[12, 24, 36, 48, 60]
    .map(
      (
        y,
        row,
      ) => `<ellipse cx="${-5 - row}" cy="${y + 6}" rx="4.6" ry="7" transform="rotate(-34 ${-5 - row} ${y + 6})"/>
        <ellipse cx="${7 + row}" cy="${y + 6}" rx="4.6" ry="7" transform="rotate(34 ${7 + row} ${y + 6})"/>`,
    )
    .join('')}<ellipse cx="1" cy="9" rx="4.6" ry="7.5"/></g>`;

const cloverLeaf = `${around(3, 0, 0, `<path d="M0 0C-16-6-14-22-5-20c3 0 5 3 5 5 0-2 2-5 5-5 9-2 11 14-5 20Z" fill="${leafGreen}"/>`)}`;

const clover = `<path d="M0 108c4-20 2-34-6-52M1 96c6-10 12-16 20-22"/>${at(-8, 42, 1, cloverLeaf)}${at(24, 68, 0.7, cloverLeaf, 18)}`;

/**
 * The stalks end at 66 and 70, about where the circles begin (78 - 13 = 65 and 82 - 12 = 70). A
 * change of a radius needs a change of its stalk.
 */
const berries = `<path d="M-12 66C-10 40 0 24 14 10M14 70C16 46 14 28 14 10"/>${leaf(14, 12, -10, 1)}
  <g fill="${rose}" stroke="${line}"><circle cx="-13" cy="78" r="13"/><circle cx="16" cy="82" r="12"/></g>
  <path d="M-19 73q2-5 6-5M10 77q2-4 6-5" stroke="#fff"/>`;

const inBloom = at(36, 54, 2.4, blossom());

/** Draws the head of a cat around the origin. */
const head = (face: string) => `
  <path d="M-38-10c-3-16-2-28 2-36 9 2 17 7 23 14a50 50 0 0 1 26 0c6-7 14-12 23-14 4 8 5 20 2 36 5 24-12 38-38 38s-43-14-38-38Z" fill="#fffaf3"/>
  <path d="M13-32c6-7 14-12 23-14 4 8 5 20 2 36-12 0-22-8-25-22Z" fill="${blush}"/>
  <path d="M-31-24c-1-6 0-10 1-13 5 2 8 4 11 7M31-24c1-6 0-10-1-13" stroke-width="1.8"/>
  <path d="m-3.5 5h7L0 8.5Z" fill="${rose}"/>
  <path d="M-8 11q4 5 8-1 4 6 8 1"/>
  <g fill="${rose}" fill-opacity=".45" stroke="none"><ellipse cx="-24" cy="9" rx="6" ry="4"/><ellipse cx="24" cy="9" rx="6" ry="4"/></g>
  ${face}`;

/**
 * The faces differ only in the eyes, which use the coordinates of `head`. Here the curves sag; in
 * `happy` they arch.
 */
const asleep = '<path d="M-22 0q6 6 12 0M10 0q6 6 12 0"/>';
const awake = `<g fill="${line}" stroke="none"><ellipse cx="-15" cy="-1" rx="4.4" ry="5.6"/><ellipse cx="15" cy="-1" rx="4.4" ry="5.6"/></g>
  <g fill="#fff" stroke="none"><circle cx="-13.5" cy="-3" r="1.6"/><circle cx="16.5" cy="-3" r="1.6"/></g>`;
const happy = '<path d="M-22 1q6-8 12 0M10 1q6-8 12 0"/>';

/**
 * The head is painted over the body, and `more` over both. `turn` tilts only the head, while
 * `more` uses the coordinates of the whole picture.
 */
const kitten = (body: string, x: number, y: number, face: string, more = '', turn = 0) =>
  draw(200, 150, `${body}${at(x, y, 1, head(face), turn)}${more}`, line);

const lying = `
  <path d="M36 138c-16-48 22-76 70-76 50 0 80 30 74 66-1 8-8 12-18 12H48c-6 0-10 0-12-2Z" fill="#fffaf3"/>
  <path d="M112 62c34 0 60 16 67 40-22 8-62-4-67-40Z" fill="${blush}"/>
  <path d="M176 112c14 18 0 30-26 29-18 0-32-5-44-4-8 1-8-11 0-12 22-3 42 4 56-2" fill="${blush}"/>`;

/**
 * The tail comes first, so that the body hides its root. In `lying` it comes last and rests in
 * front of the body.
 */
const sitting = `
  <path d="M140 132c30 8 44-14 34-36-4-9-15-4-12 4 4 12-6 20-22 16Z" fill="${blush}"/>
  <path d="M100 62c-34 0-52 34-50 66 0 8 6 12 14 12h72c8 0 14-4 14-12 2-32-16-66-50-66Z" fill="#fffaf3"/>
  <path d="M88 112v27M112 112v27"/>`;

const heart = `<path d="M168 34c-14-9-12-22-4-22 3 0 4 2 4 4 0-2 2-4 5-4 8 0 9 13-5 22Z" fill="${rose}"/>`;

/**
 * The single plants share a canvas of 72 by 108, the height of a full stem. In `field-garden` the
 * ground is painted before the plants, and their feet must lie below its upper edge: the first
 * tulip ends at 34 + 108 × 0.8 = 120.4.
 */
const doodles = {
  tulip: draw(72, 108, at(36, 0, 1, tulip)),
  lavender: draw(72, 108, at(36, 0, 1, sprig)),
  clover: draw(72, 108, at(32, 0, 1, clover)),
  berry: draw(72, 108, at(30, 16, 0.95, berries)),
  blossom: draw(72, 108, inBloom),
  'print-blossom': draw(
    48,
    48,
    `<g fill="${rose}" stroke="none">${around(5, 24, 24, '<ellipse cx="24" cy="14" rx="5.5" ry="8"/>')}</g><circle cx="24" cy="24" r="4" fill="#fff" stroke="none"/>`,
  ),
  'field-blossom': draw(
    360,
    300,
    `${at(60, 60, 1.1, blossom())}${at(236, 44, 0.8, blossom(lilac), 20)}${at(310, 170, 1.2, blossom(blush), 40)}${at(140, 190, 0.9, blossom(), 12)}${at(46, 252, 0.7, blossom(lilac), 8)}`,
  ),
  'field-sprig': draw(
    420,
    340,
    `${at(90, 60, 0.5, sprig, 24)}${at(300, 30, 0.5, clover, -20)}${at(210, 210, 0.5, sprig, -30)}${at(370, 220, 0.45, clover, 16)}`,
  ),
  'field-garden': draw(
    640,
    130,
    `<path d="M0 122c50-16 110-18 170-8s110 10 160 0 110-18 170-6 100 12 140 14v8H0Z" fill="${leafGreen}" stroke="none"/>
     ${at(60, 34, 0.8, tulip, -3)}${at(110, 52, 0.6, tulip, 6)}${at(200, 30, 0.8, sprig, 4)}${at(236, 48, 0.65, sprig, -5)}
     ${at(330, 50, 0.6, clover)}${at(420, 28, 0.85, tulip, 4)}${at(470, 44, 0.7, sprig, -3)}${at(560, 46, 0.65, clover, -6)}`,
  ),
};

/**
 * The blossom decorates the arrow and the dot decorates the hand. At size 0.42 the blossom is
 * about 8 units wide, which fits the cursor's 28 units.
 */
export const countryPictures = {
  ...inFolder(
    'country',
    cursors(
      { arrow: rose, hand: '#fffaf3', line: '#7b4650' },
      at(19, 20, 0.42, blossom(blush)),
      `<circle cx="10" cy="5.2" r="1.3" fill="${rose}"/>`,
    ),
  ),
  ...inFolder('country/decor', {
    'kitty-sleeping': kitten(lying, 66, 102, asleep, '', -5),
    'kitty-awake': kitten(sitting, 100, 56, awake),
    'kitty-feedback': kitten(sitting, 100, 56, happy, heart, 4),
  }),
  ...inFolder('country/decor/doodle', doodles),
};
