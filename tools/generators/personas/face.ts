/*
 * Draws the features that depend on both the animal and the persona's letters, and the things worn
 * at the neck and over the eyes. The animal supplies the positions, the letters choose the mouth
 * and the cheeks, and the scene's look chooses the eyes. The parts are returned as markup in the
 * coordinates of the head, for `drawPersona` to stack.
 */
import type { Animal } from './animals.ts';
import { fill, ink, moved, pair, shape, stroke } from './ink.ts';
import type { Letters } from './letters.ts';
import { both, oval, through } from './lines.ts';
import type { Scene } from './scenes.ts';

export function face(animal: Animal, { isOutward, feels }: Letters, look: Scene['look']) {
  const { eyes, mouth, cheek, nose } = animal;
  const [x, y] = eyes;
  // Called once for each side instead of using `pair`, which would mirror the highlights. This way
  // the white spot is at the upper left in both eyes.
  const eye = (middle: number, light: string) =>
    fill(oval(middle, y, 13, 16.5), ink) +
    fill(oval(middle - 4, y - 6, 5.2), '#ffffff') +
    fill(oval(middle + 4, y + 7, 3), light);
  const drawnEyes = {
    open: eye(x, '#ffffff') + eye(-x, '#ffffff'),
    wonder: eye(x, '#ffd777') + eye(-x, '#ffd777'),
    happy: pair(stroke(`M${x - 15} ${y + 7}Q${x} ${y - 12} ${x + 15} ${y + 7}`, 7)),
  }[look];
  const cheeks = feels
    ? pair(fill(oval(cheek, y + 34, 18, 12), '#f2776b', 'opacity="0.42"'))
    : pair(
        stroke(
          `M${cheek - 10} ${y + 30}l7 7M${cheek + 3} ${y + 27}l7 7`,
          4.5,
          '#c9604f',
          'opacity="0.5"',
        ),
      );
  const smile = isOutward
    ? shape(
        both([
          [0, mouth + 1],
          [21, mouth - 2, 'sharp'],
          [15, mouth + 18],
          [0, mouth + 25],
        ]),
        { color: '#8c2f3f', marks: fill(oval(0, mouth + 24, 13, 9), '#f28b82'), line: 6 },
      )
    : stroke(`M-15 ${mouth}Q-8 ${mouth + 11} 0 ${mouth + 1}Q8 ${mouth + 11} 15 ${mouth}`, 5.5);
  return drawnEyes + cheeks + smile + moved(nose, 0, mouth - 17);
}

/** Draws a bow tie for personas that like to plan, and a scarf in the wind for the others. */
export function neck(plans: boolean, color: string, shade: string): string {
  if (plans) {
    const wing = shape(
      through([
        [4, 118],
        [50, 98],
        [56, 140],
      ]),
      { color, shade, line: 8 },
    );
    // The knot comes after the wings and covers their inner tips, which meet near the middle.
    return pair(wing) + shape(oval(0, 119, 13, 14), { color, shade, line: 8 });
  }
  const band = shape(
    through([
      [-84, 92],
      [0, 116],
      [84, 92],
      [80, 124],
      [0, 146],
      [-80, 124],
    ]),
    { color, shade, line: 8 },
  );
  const end = shape(
    through([
      [60, 118],
      [110, 108],
      [164, 128, 'sharp'],
      [150, 148],
      [158, 166, 'sharp'],
      [96, 148],
    ]),
    { color, shade, line: 8 },
  );
  return end + band;
}

/**
 * The bridge joins the inner edges of the two rings: with x at 50 and a radius of 31, it runs from
 * -19 to 19.
 */
export const glasses = (x: number, y: number) =>
  pair(`<circle cx="${x}" cy="${y}" r="31" fill="none" stroke="${ink}" stroke-width="6"/>`) +
  stroke(`M${31 - x} ${y - 5}Q0 ${y - 15} ${x - 31} ${y - 5}`, 6);
