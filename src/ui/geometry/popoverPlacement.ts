export type PopoverSide = 'top' | 'bottom';

/** Below the anchor, unless the panel fits better above it. */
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

/** How far a panel moves sideways to stay inside. One that is too wide keeps its beginning. */
export function shiftInside(
  panel: HorizontalBounds,
  bounds: HorizontalBounds,
  gap: number,
): number {
  const fromRight = Math.min(0, bounds.right - gap - panel.right);
  return Math.max(bounds.left + gap - panel.left, fromRight);
}
