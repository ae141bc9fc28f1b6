export type PopoverSide = 'top' | 'bottom';

/**
 * Returns the side on which a panel opens: below the anchor, unless the panel doesn't fit there and has more room
 * above.
 */
export function choosePopoverSide(
  anchor: Pick<DOMRect, 'top' | 'bottom'>,
  panelHeight: number,
  viewportHeight: number,
  gap: number,
): PopoverSide {
  const below = viewportHeight - anchor.bottom - gap;
  const above = anchor.top - gap;
  return panelHeight > below && above > below ? 'top' : 'bottom';
}

export interface HorizontalBounds {
  left: number;
  right: number;
}

/**
 * Returns how far a panel must move sideways to stay inside the bounds. If the panel is too wide, its left edge stays
 * visible.
 */
export function shiftInside(
  panel: HorizontalBounds,
  bounds: HorizontalBounds,
  gap: number,
): number {
  const fromRight = Math.min(0, bounds.right - gap - panel.right);
  return Math.max(bounds.left + gap - panel.left, fromRight);
}
