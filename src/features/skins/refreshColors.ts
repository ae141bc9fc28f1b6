import { announceColors } from '#ui/palette/colorChanges.ts';
import { syncThemeColor } from '#ui/palette/themeColor.ts';

/** Brings what is computed from the palette in line with the attributes of the root element. */
export function refreshColors(): void {
  const dark = document.documentElement.dataset.appearance === 'dark';
  announceColors();
  syncThemeColor(dark ? 'dark' : 'light', '--vl-bg');
}
