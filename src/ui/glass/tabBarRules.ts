/** The distance between the tabs and the edge of the bar, in pixels. */
export const barInset = 6;

/** How many times wider than its tab the pressed lens is. */
export const pressedWidth = 1.08;

/**
 * Returns how many times higher than its tab the pressed lens is, so that the lens extends beyond the edges of the bar.
 */
export function pressScale(barHeight: number): number {
  const inner = barHeight - 2 * barInset;
  if (inner <= 0) return 1;
  const margin = Math.min(9, Math.max(4, 0.12 * barHeight));
  return (barHeight + 2 * margin) / inner;
}

/** Returns the position of the pointer, measured in tabs. 0 is the middle of the first tab. */
export function slotAt(pointerX: number, bar: { left: number; width: number }, tabs: number) {
  const share = (pointerX - bar.left - barInset) / (bar.width - 2 * barInset);
  return Math.min(Math.max(share * tabs - 0.5, 0), tabs - 1);
}

/**
 * Returns how strongly the lens colours a tab, from 0 to 1. `distance` is the distance between the lens and the tab,
 * and `reach` is half the width of the tab's content, all measured in tabs.
 */
export function litShare(distance: number, reach: number, halfLens: number): number {
  return Math.sqrt(Math.min(Math.max((halfLens + reach - distance) / reach, 0), 1));
}

/** Returns the index of the tab that a key selects, or undefined for any other key. */
export function tabAfterKey(key: string, current: number, tabs: number): number | undefined {
  const targets: Record<string, number> = {
    ArrowRight: (current + 1) % tabs,
    ArrowLeft: (current - 1 + tabs) % tabs,
    Home: 0,
    End: tabs - 1,
  };
  return targets[key];
}
