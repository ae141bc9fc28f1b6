/*
 * Builds the sky behind a persona as one string of SVG markup, in a night and a day version. Both
 * skip the first colour of the animal's palette and take the second for the hill and the third for
 * the large disc. The parts are joined in the order in which they are painted: the disc comes
 * first, and the hill comes last to cover whatever reaches below its edge.
 */
import type { Animal } from './animals.ts';
import { fill, moved, pair, stroke } from './ink.ts';
import { oval } from './lines.ts';

/**
 * Four curves join tips at the distance `reach` from the centre. The centre is the control point
 * of all four, which bends the sides inwards.
 */
export const star = (x: number, y: number, reach: number, color: string) =>
  fill(
    `M${x} ${y - reach}Q${x} ${y} ${x + reach} ${y}Q${x} ${y} ${x} ${y + reach}Q${x} ${y} ${x - reach} ${y}Q${x} ${y} ${x} ${y - reach}Z`,
    color,
  );

export function nightSky({ night: [, hill, glow] }: Animal): string {
  // The corners of these lines are the centres of the stars and of the two 6-unit dots below, so
  // both must move together.
  const links = 'M-246 66L-222 -34L-166 -104M214 -48L248 44L196 104';
  return (
    fill(oval(0, -10, 214), glow, 'opacity="0.28"') +
    stroke(links, 3, '#fff3cf', 'opacity="0.55"') +
    star(-246, 66, 13, '#ffe9ae') +
    star(-222, -34, 19, '#fff3cf') +
    star(214, -48, 15, '#fff3cf') +
    star(248, 44, 20, '#ffe9ae') +
    fill(oval(-166, -104, 6), '#fff3cf') +
    fill(oval(196, 104, 6), '#fff3cf') +
    [
      [-190, 120],
      [-120, -140],
      [130, -130],
      [170, -90],
      [-240, 130],
      [216, 140],
    ]
      .map(([x, y]) => fill(oval(x!, y!, 3.5), '#ffffff', 'opacity="0.7"'))
      .join('') +
    fill('M-300 250Q-150 170 0 232T300 216V400H-300Z', hill)
  );
}

/** Draws a twig with pairs of leaves. */
function twig(color: string): string {
  // `y` is where the leaf meets the stem. For `leaf(-18, 40)`, the tip lies at 40, -42.
  const leaf = (y: number, length: number) =>
    pair(
      fill(
        `M0 ${y}Q${length * 0.3} ${y - length * 0.75} ${length} ${y - length * 0.6}Q${length * 0.8} ${y + 4} 0 ${y}Z`,
        color,
      ),
    );
  return (
    stroke('M0 0V-118', 5, color) +
    leaf(-18, 40) +
    leaf(-52, 36) +
    leaf(-84, 28) +
    fill(oval(0, -126, 8, 15), color)
  );
}

export function daySky({ day: [, hill, sun] }: Animal): string {
  return (
    fill(oval(0, -20, 204), sun) +
    moved(twig(hill), -232, 236, -10, 1.25) +
    moved(twig(hill), 236, 226, 14, 1.05) +
    fill('M-300 236Q-160 170 -20 224T300 206V400H-300Z', hill)
  );
}
