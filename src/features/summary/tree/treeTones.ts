import { fromLight, fromOklab, type Rgb, toOklab } from '#ui/palette/color.ts';
import type { TreeStyle } from './treeStyle.ts';

/** Ranges of hues that branches can have, in degrees. Yellow and orange are left out, because they are hard to read. */
const hueBands = [
  [345, 385],
  [125, 200],
  [205, 290],
  [292, 340],
] as const;
const allHues = hueBands.reduce((sum, [start, end]) => sum + end - start, 0);

/**
 * Difference in hue between neighbouring branches, in degrees. With this angle, no two branches have similar colours.
 */
const goldenAngle = 137.508;

const turn = (degrees: number): number => ((degrees % 360) + 360) % 360;

function allowedHue(hue: number): number {
  let hueOffset = (turn(hue) / 360) * allHues;
  for (const [start, end] of hueBands) {
    if (hueOffset < end - start) return turn(start + hueOffset);
    hueOffset -= end - start;
  }
  return turn(hueBands[0][0]);
}

function hashOf(text: string): number {
  let hash = 2166136261;
  for (let index = 0; index < text.length; index += 1)
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619) >>> 0;
  return hash;
}

/** Returns the most colourful tone of a hue that a screen can show, up to `chroma`. */
function toneOf(lightness: number, chroma: number, hue: number): Rgb {
  const angle = (hue * Math.PI) / 180;
  for (let step = 0; step <= 24; step += 1) {
    const strength = chroma * (1 - step / 24);
    const light = fromOklab(lightness, strength * Math.cos(angle), strength * Math.sin(angle));
    if (light.every((channel) => channel >= -0.001 && channel <= 1.001)) return fromLight(light);
  }
  return fromLight(fromOklab(lightness, 0, 0));
}

/** Colours of a branch: `accent` for its lines, and `ink` for its text. */
export interface BranchTone {
  accent: Rgb;
  ink: Rgb;
}

/** Returns a colour for each branch. The same key always gives the same colours. */
export function branchTones(
  key: string,
  count: number,
  { seed, toneLift, toneChroma }: TreeStyle,
  inkLightness: number,
): BranchTone[] {
  const [lightness, a, b] = toOklab(seed);
  const chroma = Math.hypot(a, b);
  const seedHue = (Math.atan2(b, a) * 180) / Math.PI;
  const offset = 60 + (hashOf(key) % 240);
  return Array.from({ length: count }, (_, branch) => {
    // If the base colour is grey, all branches are grey.
    if (chroma < 0.03) return { accent: seed, ink: seed };
    const hue = allowedHue(seedHue + offset + branch * goldenAngle);
    const strength = Math.max(chroma, toneChroma);
    const accent = toneOf(Math.max(lightness, toneLift), strength, hue);
    return { accent, ink: inkLightness > 0 ? toneOf(inkLightness, strength, hue) : accent };
  });
}
