import { clamp } from '#base/clamp.ts';

const chatColumn = 380;
const gap = 32;
const usual = 520;

/** How wide the panel may be, whatever there is room for. */
export const panelWidthBounds = { min: 360, max: 960 };

/** Whether the panel fits beside the chat, how wide it is there, and how wide it could be. */
export function panelWidths(available: number, wanted?: number) {
  const { min, max: most } = panelWidthBounds;
  const max = clamp(available - chatColumn, min, most);
  const width = wanted ?? Math.max(usual, 0.42 * available);
  return {
    split: available >= chatColumn + min + gap,
    max,
    width: Math.round(clamp(width, min, max)),
  };
}
