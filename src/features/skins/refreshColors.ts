import { announceColors } from '#ui/palette/colorChanges.ts';
import { syncThemeColor } from '#ui/palette/themeColor.ts';

/**
 * Updates the colours that scripts compute from the palette. Call this after changing the skin, theme or appearance of
 * the root element.
 */
export function refreshColors(): void {
  const dark = document.documentElement.dataset.appearance === 'dark';
  announceColors();
  syncThemeColor(dark ? 'dark' : 'light', '--vl-bg');
}
