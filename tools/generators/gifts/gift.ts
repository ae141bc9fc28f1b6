/*
 * Draws gift boxes as SVG text, in the colours of a wrapping. The body and the lid are separate
 * pieces that both have their common edge at y = 0, so they fit together without being moved, and
 * can also be placed apart. Later text is painted over earlier text, so the order in which pieces
 * are joined matters.
 */
import { fill, moved, pair, shape, stroke } from '../personas/ink.ts';
import { oval, through } from '../personas/lines.ts';

/** The colours of a gift's paper and ribbon, each with a darker shade. */
export interface Wrapping {
  paper: [color: string, shade: string];
  ribbon: [color: string, shade: string];
}

/**
 * `satisfies` checks the colours but keeps the exact keys, so a misspelt name such as
 * `wrappings.mnt` is a type error.
 */
export const wrappings = {
  mint: { paper: ['#8fd6bd', '#62b59a'], ribbon: ['#fff3cf', '#ecd79c'] },
  gold: { paper: ['#f6c85f', '#dea034'], ribbon: ['#c94f6d', '#a13a57'] },
  night: { paper: ['#4a6fa5', '#385686'], ribbon: ['#f2b84b', '#d2922c'] },
} satisfies Record<string, Wrapping>;

const dots = (color: string, places: [x: number, y: number][]) =>
  places.map(([x, y]) => fill(oval(x, y, 9), color, 'opacity="0.5"')).join('');

/** Draws the lower part of a box. Its upper edge is at y = 0. */
export const giftBody = ({ paper, ribbon }: Wrapping): string =>
  shape('M-142 -8H142L132 186Q130 204 112 204H-112Q-130 204 -132 186Z', {
    color: paper[0],
    shade: paper[1],
    marks:
      dots('#ffffff', [
        [-92, 60],
        [-66, 128],
        [-104, 168],
        [80, 50],
        [104, 112],
        [70, 164],
      ]) +
      fill('M-30 -20H30V220H-30Z', ribbon[0]) +
      fill('M14 -20H30V220H14Z', ribbon[1]) +
      fill('M-160 -20H160V14H-160Z', '#2c2838', 'opacity="0.14"'),
  });

/**
 * Only the loop on the side of positive x is drawn here; `bow` passes it to `pair`.
 */
const loop = ({ ribbon }: Wrapping) =>
  shape(
    through([
      [4, 0],
      [46, -62],
      [104, -76],
      [126, -38],
      [88, 2],
    ]),
    { color: ribbon[0], shade: ribbon[1], line: 8 },
  ) + stroke('M30 -14Q60 -30 84 -34', 5);

/**
 * The tails come first, then the loops, and the knot last, because it covers the place where they
 * meet. The knot is centred near y = 0, so `giftLid` moves the bow up by 72, to just above the
 * lid's top edge at -66.
 */
const bow = (wrapping: Wrapping) =>
  pair(
    moved(shape('M8 -6L66 40L30 44L22 66L-6 4Z', { color: wrapping.ribbon[1], line: 8 }), 2, 0),
  ) +
  pair(loop(wrapping)) +
  shape(oval(0, -6, 25, 22), { color: wrapping.ribbon[0], shade: wrapping.ribbon[1], line: 8 });

/** Draws the lid with its bow. Its lower edge is at y = 0. */
export const giftLid = (wrapping: Wrapping): string => {
  const { paper, ribbon } = wrapping;
  // The ribbon spans x = -30 to 30, as in `giftBody`, so it runs on from the lid to the body.
  return (
    shape(
      'M-150 -66H150Q164 -66 164 -52V-12Q164 2 150 2H-150Q-164 2 -164 -12V-52Q-164 -66 -150 -66Z',
      {
        color: paper[0],
        shade: paper[1],
        marks: fill('M-30 -80H30V20H-30Z', ribbon[0]) + fill('M14 -80H30V20H14Z', ribbon[1]),
      },
    ) + moved(bow(wrapping), 0, -72)
  );
};

/**
 * The lid comes second, because it overlaps the body: the body begins at y = -8, and the lid
 * reaches down to y = 2.
 */
export const gift = (wrapping: Wrapping): string => giftBody(wrapping) + giftLid(wrapping);
