import { clamp } from '#base/clamp.ts';

const chatColumn = 380;
const gap = 32;
const usual = 520;

/** The smallest and largest width of the panel, in pixels. */
export const panelWidthBounds = { min: 360, max: 960 };

/** Returns whether the panel fits beside the chat (`split`), its width, and its largest possible width (`max`). */
export function panelWidths(available: number, requestedWidth?: number) {
  const { min, max: most } = panelWidthBounds;
  const max = clamp(available - chatColumn, min, most);
  const width = requestedWidth ?? Math.max(usual, 0.42 * available);
  return {
    split: available >= chatColumn + min + gap,
    max,
    width: Math.round(clamp(width, min, max)),
  };
}
