/** The inner edge of the bar, in pixels, that no tab covers. */
export const barInset = 6;

/** How much wider than its tab the pressed lens is. */
export const pressedWidth = 1.08;

/** How much higher than its tab a lens becomes when it is pressed, so that it reaches over the bar's edges. */
export function pressScale(barHeight: number): number {
  const inner = barHeight - 2 * barInset;
  if (inner <= 0) return 1;
  const margin = Math.min(9, Math.max(4, 0.12 * barHeight));
  return (barHeight + 2 * margin) / inner;
}

/** Where the pointer is, in tabs from the middle of the first one. */
export function slotAt(pointerX: number, bar: { left: number; width: number }, tabs: number) {
  const share = (pointerX - bar.left - barInset) / (bar.width - 2 * barInset);
  return Math.min(Math.max(share * tabs - 0.5, 0), tabs - 1);
}

/** How brightly a tab is lit by a lens at some distance from it, from 0 to 1. `reach` is half the width of its content. */
export function litShare(distance: number, reach: number, halfLens: number): number {
  return Math.sqrt(Math.min(Math.max((halfLens + reach - distance) / reach, 0), 1));
}

/** The tab that a key leads to; nothing for a key that leads nowhere. */
export function tabAfterKey(key: string, current: number, tabs: number): number | undefined {
  const targets: Record<string, number> = {
    ArrowRight: (current + 1) % tabs,
    ArrowLeft: (current - 1 + tabs) % tabs,
    Home: 0,
    End: tabs - 1,
  };
  return targets[key];
}
