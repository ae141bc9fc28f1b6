import { adjustForContrast, black, contrastRatio, mapRgb, white, type Rgb } from './color.ts';
import { followColors } from './colorChanges.ts';
import { PERSON_TONE_COUNT } from './personTones.ts';
import { wholeRgbToken } from './tokens.ts';

const legible = (ink: Rgb, backgrounds: readonly Rgb[]) =>
  backgrounds.every((background) => contrastRatio(ink, background) >= 4.5);

let last: { colors: string; palette: Rgb[] } | undefined;

/** Tunes the skin's person colours so that they can be read, writes them on the root, and returns the colour of each tone. */
export function refreshPersonPalette(root: HTMLElement = document.documentElement): Rgb[] {
  const styles = getComputedStyle(root);
  const color = (name: string): Rgb | undefined =>
    styles.getPropertyValue(name).trim() ? wholeRgbToken(name, root) : undefined;
  const defined = (names: string[]) => names.map(color).filter((found) => found !== undefined);
  if (!color('--vl-cat-1')) return [];

  const panels = defined(['--vl-panel', '--vl-surface']);
  const everywhere = [...panels, ...defined(['--vl-bg'])];
  // A page too different from its panels for one ink does not bind the tones.
  const backgrounds =
    legible(black, everywhere) || legible(white, everywhere) ? everywhere : panels;

  // Read as a whole before anything is written: after each write the browser works out all styles anew.
  const skinColors = Array.from({ length: PERSON_TONE_COUNT }, (_, index) => ({
    number: index + 1,
    base: wholeRgbToken(`--vl-cat-${index + 1}`, root),
    firstColor: color(`--vl-cat-start-${index + 1}`),
  }));
  const colors = JSON.stringify([backgrounds, skinColors]);
  // Written again, even the same ones would have the browser work out all styles anew.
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

/** Once for all changes before the next frame: a start makes several. */
function refreshBeforeNextFrame(): void {
  if (isAwaited) return;
  isAwaited = true;
  requestAnimationFrame(() => {
    isAwaited = false;
    refreshPersonPalette();
  });
}

// A page that shows nobody never loads this file, and works out no colours for anybody.
followColors(refreshBeforeNextFrame);
