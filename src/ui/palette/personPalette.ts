import { adjustForContrast, black, contrastRatio, mapRgb, white, type Rgb } from './color.ts';
import { followColors } from './colorChanges.ts';
import { PERSON_TONE_COUNT } from './personTones.ts';
import { wholeRgbToken } from './tokens.ts';

const legible = (ink: Rgb, backgrounds: readonly Rgb[]) =>
  backgrounds.every((background) => contrastRatio(ink, background) >= 4.5);

interface SkinColor {
  number: number;
  base: Rgb;
  /** Where the gradient of an avatar begins. By default, this is `base`. */
  firstColor?: Rgb;
}

/** Returns the skin's colours for people and their backgrounds, or undefined if the skin has no such colours. */
function readSkin(root: HTMLElement): { backgrounds: Rgb[]; colors: SkinColor[] } | undefined {
  const styles = getComputedStyle(root);
  const color = (name: string): Rgb | undefined =>
    styles.getPropertyValue(name).trim() ? wholeRgbToken(name, root) : undefined;
  const defined = (names: string[]) => names.map(color).filter((found) => found !== undefined);
  if (!color('--vl-cat-1')) return undefined;

  const panels = defined(['--vl-panel', '--vl-surface']);
  const everywhere = [...panels, ...defined(['--vl-bg'])];
  // If no text colour is readable on both the page and its panels, use only the panels for the contrast.
  const isLegible = legible(black, everywhere) || legible(white, everywhere);
  const colors = Array.from({ length: PERSON_TONE_COUNT }, (_, index) => ({
    number: index + 1,
    base: wholeRgbToken(`--vl-cat-${index + 1}`, root),
    firstColor: color(`--vl-cat-start-${index + 1}`),
  }));
  return { backgrounds: isLegible ? everywhere : panels, colors };
}

/** Writes the CSS variables of one tone. Returns the middle of its gradient. */
function writeTone(
  root: HTMLElement,
  { number, base, firstColor = base }: SkinColor,
  backgrounds: Rgb[],
): Rgb {
  const tone = adjustForContrast(base, backgrounds);
  const end = adjustForContrast(base, [white], 3);
  const start = adjustForContrast(firstColor, [white], 3);
  const onTone = contrastRatio(tone, black) >= contrastRatio(tone, white) ? black : white;
  const write = (name: string, value: Rgb) =>
    root.style.setProperty(`--vl-person-${name}${number}`, value.join(' '));
  write('c', tone);
  write('on-c', onTone);
  write('avatar-start-c', start);
  write('avatar-end-c', end);
  write('avatar-on-c', white);
  return mapRgb(start, (channel, index) => (channel + end[index]!) / 2);
}

/** The skin for which the variables were last written, and the result. */
let last: { skin: string; palette: Rgb[] } | undefined;

/**
 * Adjusts the skin's colours for people until they have enough contrast, and writes them to CSS variables of the root
 * element. Returns the colour of each tone, or an empty list if the skin has no such colours.
 */
export function refreshPersonPalette(root: HTMLElement = document.documentElement): Rgb[] {
  // Read all colours before writing any. After each write, the browser would have to calculate all styles again.
  const read = readSkin(root);
  if (!read) return [];
  const skin = JSON.stringify(read);
  // Don't write the same colours again, because even then the browser would calculate all styles again.
  if (last?.skin === skin && root.style.getPropertyValue('--vl-person-c1')) return last.palette;
  const palette = read.colors.map((color) => writeTone(root, color, read.backgrounds));
  last = { skin, palette };
  return palette;
}

let isAwaited = false;

/** Updates the colours before the next frame. Several changes cause only one update. */
function refreshBeforeNextFrame(): void {
  if (isAwaited) return;
  isAwaited = true;
  requestAnimationFrame(() => {
    isAwaited = false;
    refreshPersonPalette();
  });
}

// Follow the page's colours as soon as this file is loaded. Only pages that show people load this file.
followColors(refreshBeforeNextFrame);
