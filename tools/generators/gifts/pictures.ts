/*
 * Composes pictures of gifts, a card and animals as SVG text, and lists them with their path,
 * pixel size and visible width. The parts are drawn around their own origins and then put in place
 * with `moved`. What is joined later is painted on top, so the order of the parts decides what
 * covers what. The drawings are made while the module loads, so an error in one of them stops the
 * whole import.
 */
import { type Animal, animals } from '../personas/animals.ts';
import { face } from '../personas/face.ts';
import { fill, limb, moved, pair, shape, stroke } from '../personas/ink.ts';
import { lettersOf } from '../personas/letters.ts';
import { both, oval } from '../personas/lines.ts';
import { star } from '../personas/skies.ts';
import { gift, giftBody, giftLid, wrappings } from './gift.ts';

interface Picture {
  /** The path below `public/images/`. */
  path: string;
  /** The size in pixels. */
  size: [width: number, height: number];
  /** The width of the visible area around the centre, in the units of the drawing. */
  reach: number;
  /**
   * The markup without its `svg` element, which main.ts adds.
   */
  drawing: string;
}

const sparkle = (places: [x: number, y: number, reach: number][]) =>
  places.map(([x, y, reach]) => star(x, y, reach, '#f2b84b')).join('');

/**
 * `behind` comes first, so that the head covers it, and `front` comes last, over the face. An
 * animal may lack either.
 */
function headOf(code: string, animal: Animal, look: 'open' | 'happy' | 'wonder') {
  const letters = lettersOf(code);
  return (animal.behind ?? '') + animal.head + face(animal, letters, look) + (animal.front ?? '');
}

/**
 * Skips the second letter, so "ENFPA" selects `animals.EFP`. The `!` turns off the check for a
 * missing key, so a code without an animal throws here.
 */
const animalOf = (code: string) => animals[`${code[0]}${code[2]}${code[3]}`]!();

const paw = (x: number, y: number, coat: string) =>
  shape(oval(x, y, 27, 24), { color: coat, line: 8 }) +
  stroke(`M${x - 8} ${y + 4}v10M${x + 7} ${y + 4}v10`, 4);

/** Draws an animal that looks out of an open gift box. */
function surprise(): string {
  const code = 'ENFPA';
  const animal = animalOf(code);
  // Painted from back to front. The box comes after the head and hides its lower part, so the
  // animal seems to sit inside. The paws come last, because they lie over the edge of the box near
  // y = 76.
  return (
    sparkle([
      [-236, -150, 24],
      [-196, -40, 13],
      [214, -190, 16],
      [244, -76, 26],
    ]) +
    moved(giftLid(wrappings.night), 128, -196, 24, 0.62) +
    moved(headOf(code, animal, 'happy'), -8, -52, -5, 1.04) +
    moved(giftBody(wrappings.night), 0, 76, 0, 1.14) +
    paw(-96, 74, animal.coat) +
    paw(92, 74, animal.coat)
  );
}

/** Draws two animals that wave. */
function friends(): string {
  // `wave` scales only the arm horizontally: 1 leaves it on the right, and -1 mirrors it to the
  // left. The animal at x = -122 gets -1 and the one at x = 122 gets 1, so each waves on its outer
  // side. The head is painted after the arm.
  const half = (code: string, wave: -1 | 1) => {
    const animal = animalOf(code);
    const { coat, shade, pale } = animal;
    const body = shape(
      both([
        [0, 84],
        [62, 96],
        [104, 160],
        [122, 260],
        [126, 420],
        [0, 440],
      ]),
      { color: coat, shade, marks: fill(oval(0, 300, 70, 130), pale) },
    );
    const arm = limb('M84 176Q150 150 168 84', 42, coat) + paw(170, 72, coat);
    return body + `<g transform="scale(${wave} 1)">${arm}</g>` + headOf(code, animal, 'happy');
  };
  return (
    moved(half('ISTJM', -1), -122, 10, -4, 0.94) +
    moved(half('ENFJA', 1), 122, 0, 4, 0.94) +
    sparkle([
      [0, -176, 20],
      [34, -132, 10],
    ])
  );
}

/**
 * The stem rises from the origin to y = -120, so the offsets in `card` tell where its foot stands.
 * Each of the three numbers is the height at which a leaf starts: for -24, its tip is at (44,
 * -50).
 */
const twig = (turn: number) =>
  moved(
    stroke('M0 0V-120', 6, '#3f9163') +
      [-24, -58, -90]
        .map((y) => pair(fill(`M0 ${y}Q14 ${y - 34} 44 ${y - 26}Q36 ${y + 4} 0 ${y}Z`, '#3f9163')))
        .join(''),
    0,
    0,
    turn,
  );

/** A card with a small landscape. */
const card = shape(
  'M-330 -196H330Q362 -196 362 -164V164Q362 196 330 196H-330Q-362 196 -362 164V-164Q-362 -196 -330 -196Z',
  {
    color: '#24507a',
    line: 12,
    marks:
      fill(oval(150, -40, 190), '#38668f') +
      shape(oval(150, -52, 66), { color: '#fff3cf', shade: '#f2d78d', line: 8 }) +
      [
        [-280, -120, 18],
        [-190, -60, 12],
        [-100, -140, 22],
        [20, -130, 10],
        [300, -140, 16],
      ]
        .map(([x, y, reach]) => star(x!, y!, reach!, '#fff3cf'))
        .join('') +
      stroke('M-280 -120L-190 -60L-100 -140', 3, '#fff3cf', 'opacity="0.5"') +
      fill('M-380 90Q-200 -10 0 80T380 50V220H-380Z', '#62b59a') +
      fill('M-380 150Q-160 60 60 140T380 120V220H-380Z', '#8fd6bd') +
      moved(twig(-12), -250, 170, 0, 1.05) +
      moved(twig(14), 280, 176, 0, 0.9),
  },
);

/**
 * Width and height in pixels of the pictures of whole gifts.
 */
const still = 512;

/**
 * A smaller `reach` shows a drawing larger: 400 units on 512 pixels are 1.28 pixels per unit. A
 * gift extends from about y = -148 to 204, so moving it up by 24 nearly centres it. The body and
 * the lid for the invitation share their size, reach and offset; keep these equal, so that the two
 * pictures form a whole gift when laid over each other.
 */
export const pictures: Picture[] = [
  {
    path: 'rewards/gift-mint.webp',
    size: [still, still],
    reach: 400,
    drawing: moved(gift(wrappings.mint), 0, -24),
  },
  {
    path: 'rewards/gift-gold.webp',
    size: [still, still],
    reach: 400,
    drawing:
      moved(gift(wrappings.gold), 0, -24) +
      sparkle([
        [-166, -134, 22],
        [172, -150, 15],
      ]),
  },
  { path: 'rewards/card-skin.webp', size: [1536, 968], reach: 768, drawing: card },
  {
    path: 'rewards/exploration-gift.webp',
    size: [640, 640],
    reach: 690,
    drawing: moved(surprise(), 0, 8),
  },
  {
    path: 'invitation/gift-body.webp',
    size: [256, 256],
    reach: 400,
    drawing: moved(giftBody(wrappings.gold), 0, -24),
  },
  {
    path: 'invitation/gift-lid.webp',
    size: [256, 256],
    reach: 400,
    drawing: moved(giftLid(wrappings.gold), 0, -24),
  },
  { path: 'invitation/friends-cutout.webp', size: [698, 516], reach: 640, drawing: friends() },
];
