import type { Rgb } from './color.ts';

const fallback: Rgb = [128, 128, 128];
const reported = new Set<string>();

/**
 * Returns the colour of a design token, a CSS variable with red, green and blue. If the token is missing or invalid,
 * logs an error and returns a grey.
 */
export function readRgbToken(name: string, root: Element = document.documentElement): Rgb {
  const value = getComputedStyle(root).getPropertyValue(name).trim();
  const [red = NaN, green = NaN, blue = NaN, ...others] = value.split(/[\s,]+/).map(Number);
  if ([red, green, blue, ...others].every(Number.isFinite)) return [red, green, blue];
  if (!reported.has(name)) {
    reported.add(name);
    console.error(`Design token ${name} 不是合法的 "R G B" 值：${JSON.stringify(value)}`);
  }
  return fallback;
}

/** Returns the token's colour, rounded to whole numbers. */
export function wholeRgbToken(name: string, root?: Element): Rgb {
  const [red, green, blue] = readRgbToken(name, root);
  return [Math.round(red), Math.round(green), Math.round(blue)];
}

/** Returns the token's colour as "#rrggbb". */
export const rgbTokenToHex = (name: string): string =>
  `#${wholeRgbToken(name)
    .map((channel) => channel.toString(16).padStart(2, '0'))
    .join('')}`;

/** Returns the token's colour as "r, g, b". */
export const rgbTokenText = (name: string, root?: Element): string =>
  wholeRgbToken(name, root).join(', ');
