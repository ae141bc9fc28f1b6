import { adjustForContrast, black, contrastRatio, mapRgb, white, type Rgb } from './color.ts';
import { followColors } from './colorChanges.ts';
import { PERSON_TONE_COUNT } from './personTones.ts';
import { wholeRgbToken } from './tokens.ts';

const legible = (ink: Rgb, backgrounds: readonly Rgb[]) =>
  backgrounds.every((background) => contrastRatio(ink, background) >= 4.5);

let last: { colors: string; palette: Rgb[] } | undefined;

/**
 * Adjusts the skin's colours for people until they have enough contrast, and writes them to CSS variables of the root
 * element. Returns the colour of each tone, or an empty list if the skin has no such colours.
 */
export function refreshPersonPalette(root: HTMLElement = document.documentElement): Rgb[] {
  const styles = getComputedStyle(root);
  const color = (name: string): Rgb | undefined =>
    styles.getPropertyValue(name).trim() ? wholeRgbToken(name, root) : undefined;
  const defined = (names: string[]) => names.map(color).filter((found) => found !== undefined);
  if (!color('--vl-cat-1')) return [];

  const panels = defined(['--vl-panel', '--vl-surface']);
  const everywhere = [...panels, ...defined(['--vl-bg'])];
  // If no text colour is readable on both the page and its panels, use only the panels for the contrast.
  const backgrounds =
    legible(black, everywhere) || legible(white, everywhere) ? everywhere : panels;

  // Read all colours before writing any. After each write, the browser would have to calculate all styles again.
  const skinColors = Array.from({ length: PERSON_TONE_COUNT }, (_, index) => ({
    number: index + 1,
    base: wholeRgbToken(`--vl-cat-${index + 1}`, root),
    firstColor: color(`--vl-cat-start-${index + 1}`),
  }));
  const colors = JSON.stringify([backgrounds, skinColors]);
  // Don't write the same colours again, because even then the browser would calculate all styles again.
  if (last?.colors === colors && root.style.getPropertyValue('--vl-person-c1')) return last.palette;
  const palette = skinColors.map(({ number, base, firstColor = base }) => {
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
  });
  last = { colors, palette };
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
