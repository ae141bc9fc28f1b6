/*
 * Draws the arms and the things they hold for four activities, one of which `drawPersona` picks by
 * two of the letters. Its `look` goes to `face`, and its `draw` receives the coat colour, so that
 * the arms match the animal. The result is painted over the body and the neck but under the head.
 * Within a scene, the order of the pieces decides what a hand seems to grip.
 */
import { around, fill, flipped, limb, moved, pair, shape, stroke } from './ink.ts';
import { oval } from './lines.ts';
import { star } from './skies.ts';

export interface Scene {
  look: 'open' | 'wonder' | 'happy';
  /** Draws the arms and the things that they hold. */
  draw: (coat: string) => string;
}

/**
 * Wider than the arms, 50 against 42, so it hides the round end of a limb. The toes are below the
 * centre, and a raised paw has to be turned.
 */
const paw = (x: number, y: number, coat: string) =>
  shape(oval(x, y, 25, 22), { color: coat, line: 8 }) +
  stroke(`M${x - 7} ${y + 6}v9M${x + 6} ${y + 6}v9`, 4);

/**
 * Drawn once and used twice in one picture. The repeated clip id does no harm, since both copies
 * have the same path.
 */
const paperPlane =
  shape('M-58 14L58 -34L14 44L-4 18Z', { color: '#ffffff', line: 8 }) +
  fill('M-4 18L58 -34L4 40Z', '#c8d4ea') +
  stroke('M-4 18L58 -34', 4.5);

/** The persona throws a paper plane towards the stars, and holds another one. */
export const throwing: Scene = {
  look: 'open',
  // The lower paw comes after the plane it holds, so it lies over it. The small oval in the coat
  // colour paints over the arm's outline on the inner side of the bend.
  draw: (coat) =>
    stroke('M150 78Q196 40 176 -16Q160 -54 186 -80', 4, '#fff3cf', 'stroke-dasharray="2 13"') +
    limb('M78 176Q132 158 150 106', 42, coat) +
    moved(paw(0, 0, coat), 151, 98, 200) +
    limb('M-86 178Q-132 214 -84 240', 42, coat) +
    fill(oval(-70, 206, 13), coat) +
    moved(paperPlane, -44, 214, -14, 0.92) +
    paw(-76, 238, coat) +
    moved(paperPlane, 196, -106, -8, 1.05),
};

/** The persona holds a jar with connected lights. */
export const wondering: Scene = {
  look: 'wonder',
  // The wire and the four stars share their points, such as (-34, 262), and have to be moved
  // together. The `glow` gradient is not defined here but in the picture that `drawPersona`
  // returns.
  draw: (coat) =>
    limb('M-84 172Q-122 216 -70 246', 42, coat) +
    limb('M84 172Q122 216 70 246', 42, coat) +
    pair(fill(oval(76, 198, 22), coat)) +
    fill(oval(0, 232, 128, 120), 'url(#glow)') +
    shape('M-46 184Q-62 194 -62 214V270Q-62 292 -40 292H40Q62 292 62 270V214Q62 194 46 184Z', {
      color: '#2f4372',
      marks:
        fill(oval(0, 240, 78, 70), 'url(#glow)') +
        stroke('M-34 262L-14 222L16 248L36 212', 4, '#fff3cf') +
        star(-34, 262, 15, '#fff6d8') +
        star(-14, 222, 12, '#fff6d8') +
        star(16, 248, 16, '#fff6d8') +
        star(36, 212, 12, '#fff6d8') +
        stroke('M-48 206V262', 7, '#ffffff', 'opacity="0.55"'),
      line: 8,
    }) +
    shape('M-46 166H46Q52 166 52 172V184H-52V172Q-52 166 -46 166Z', { color: '#d99a4e', line: 8 }) +
    paw(-64, 250, coat) +
    paw(64, 250, coat),
};

/**
 * Grows from the origin to the right before it is turned, so -30 points to the upper right and
 * -150 to the upper left.
 */
const leaf = (turn: number, length: number) =>
  moved(
    shape(
      `M0 0Q${length * 0.5} ${-length * 0.5} ${length} 0Q${length * 0.5} ${length * 0.34} 0 0Z`,
      {
        color: '#6dae5c',
        shade: '#4d8c46',
        line: 7,
      },
    ),
    0,
    0,
    turn,
  );

/** The persona waters a new plant. */
export const planting: Scene = {
  look: 'happy',
  // The pot is painted after the stem and the left arm, and hides the foot of the one and the end
  // of the other. The right paw comes last, to close over the handle of the can.
  draw: (coat) =>
    limb('M-84 178Q-136 206 -128 250', 42, coat) +
    moved(
      around('M0 0Q-3 -22 0 -36', 13, '#4d8c46') +
        stroke('M0 0Q-3 -22 0 -36', 6, '#4d8c46') +
        moved(leaf(-30, 46) + leaf(-150, 46), 0, -34) +
        shape('M-42 0H42L33 66H-33Z', { color: '#d9774f', shade: '#b85a38', line: 8 }) +
        shape('M-49 -8H49V12H-49Z', { color: '#ea9268', line: 8 }),
      -66,
      228,
    ) +
    [
      [-34, 148],
      [-50, 164],
      [-26, 170],
    ]
      .map(([x, y]) =>
        shape(`M${x} ${y! - 12}q9 12 0 18q-9 -6 0 -18Z`, { color: '#8fd0ee', line: 5 }),
      )
      .join('') +
    limb('M92 172Q160 168 158 196', 42, coat) +
    moved(
      around('M40 -20Q92 -34 84 16Q78 40 44 30', 20, '#dcae3e') +
        stroke('M40 -20Q92 -34 84 16Q78 40 44 30', 11, '#dcae3e') +
        around('M-36 18Q-72 6 -92 -26', 24, '#f5d26b') +
        stroke('M-36 18Q-72 6 -92 -26', 15, '#f5d26b') +
        shape(oval(-96, -32, 20, 9), { color: '#dcae3e', line: 8 }) +
        shape('M-42 -32Q0 -42 42 -32L48 40Q0 52 -48 40Z', {
          color: '#f5d26b',
          shade: '#dcae3e',
          line: 8,
        }),
      82,
      180,
      -16,
      0.9,
    ) +
    paw(152, 186, coat),
};

/** The persona reads a book. */
export const reading: Scene = {
  look: 'open',
  draw: (coat) => {
    // This is the right page, and its left edge at x = 0 is the fold. The text lines are 24 apart,
    // starting at 206, 230 and 254.
    const page = shape('M0 186Q52 156 128 172V276Q52 262 0 292Z', {
      color: '#fffaf0',
      marks: [0, 1, 2]
        .map((line) =>
          stroke(
            `M26 ${206 + 24 * line}Q62 ${190 + 24 * line} 104 ${196 + 24 * line}`,
            5,
            '#c9bfae',
          ),
        )
        .join(''),
      line: 8,
    });
    // The cover comes before the pages and extends 14 beyond them at the side and the bottom,
    // which leaves a red border. The paws come last, so that they hold the book from the front.
    return (
      limb('M-84 172Q-140 200 -124 236', 42, coat) +
      limb('M84 172Q140 200 124 236', 42, coat) +
      pair(shape('M0 196Q56 168 142 182V292Q56 278 0 306Z', { color: '#c9574d', line: 8 })) +
      page +
      flipped(page) +
      paw(-136, 246, coat) +
      paw(136, 246, coat)
    );
  },
};
