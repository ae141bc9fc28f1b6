import { clamp } from '#base/clamp.ts';

/** Red, green and blue, each from 0 to 255. */
export type Rgb = readonly [red: number, green: number, blue: number];

export const mapRgb = (color: Rgb, change: (channel: number, index: number) => number): Rgb => [
  change(color[0], 0),
  change(color[1], 1),
  change(color[2], 2),
];

const linear = (channel: number) =>
  channel / 255 <= 0.04045 ? channel / 255 / 12.92 : ((channel / 255 + 0.055) / 1.055) ** 2.4;

/**
 * Converts a colour to OKLab: its lightness and two colour axes. In OKLab, distances between colours match what people
 * see.
 */
export function toOklab(rgb: Rgb): [lightness: number, a: number, b: number] {
  const [red, green, blue] = [linear(rgb[0]), linear(rgb[1]), linear(rgb[2])];
  const long = Math.cbrt(0.4122214708 * red + 0.5363325363 * green + 0.0514459929 * blue);
  const medium = Math.cbrt(0.2119034982 * red + 0.6806995451 * green + 0.1073969566 * blue);
  const short = Math.cbrt(0.0883024619 * red + 0.2817188376 * green + 0.6299787005 * blue);
  return [
    0.2104542553 * long + 0.793617785 * medium - 0.0040720468 * short,
    1.9779984951 * long - 2.428592205 * medium + 0.4505937099 * short,
    0.0259040371 * long + 0.7827717662 * medium - 0.808675766 * short,
  ];
}

/**
 * Converts a colour from OKLab to linear red, green and blue. If a screen can show the colour, each value is from 0 to
 * 1.
 */
export function fromOklab(lightness: number, a: number, b: number): Rgb {
  const long = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3;
  const medium = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3;
  const short = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3;
  return [
    4.0767416621 * long - 3.3077115913 * medium + 0.2309699292 * short,
    -1.2684380046 * long + 2.6097574011 * medium - 0.3413193965 * short,
    -0.0041960863 * long - 0.7034186147 * medium + 1.707614701 * short,
  ];
}

/** Converts linear red, green and blue to whole numbers from 0 to 255. */
export const fromLight = (light: Rgb): Rgb =>
  mapRgb(light, (channel) => {
    const value = channel <= 0.0031308 ? 12.92 * channel : 1.055 * channel ** (1 / 2.4) - 0.055;
    return Math.round(clamp(value, 0, 1) * 255);
  });

/** Returns the relative luminance of a colour, from 0 to 1. */
export const luminance = (rgb: Rgb): number =>
  0.2126 * linear(rgb[0]) + 0.7152 * linear(rgb[1]) + 0.0722 * linear(rgb[2]);

/** Returns the contrast ratio of two colours, from 1 for equal colours to 21 for black on white. */
export function contrastRatio(first: Rgb, second: Rgb): number {
  const [darker, lighter] = [luminance(first), luminance(second)].sort((a, b) => a - b);
  return (lighter! + 0.05) / (darker! + 0.05);
}

export const black: Rgb = [0, 0, 0];
export const white: Rgb = [255, 255, 255];

const reach = (color: Rgb, backgrounds: readonly Rgb[]) =>
  Math.min(...backgrounds.map((background) => contrastRatio(color, background)));

const mix = (from: Rgb, to: Rgb, share: number) =>
  mapRgb(from, (channel, index) => Number((channel + (to[index]! - channel) * share).toFixed(3)));

/** Darkens or lightens a colour only as far as needed to reach the target contrast with every background. */
export function adjustForContrast(color: Rgb, backgrounds: readonly Rgb[], target = 4.5): Rgb {
  if (reach(color, backgrounds) >= target) return color;
  const pole = reach(black, backgrounds) >= reach(white, backgrounds) ? black : white;
  for (let step = 1; step <= 100; step++) {
    const mixed = mix(color, pole, step / 100);
    if (reach(mixed, backgrounds) >= target) return mixed;
  }
  return pole;
}
