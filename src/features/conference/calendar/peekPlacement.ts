import { clamp } from '#base/clamp.ts';

const margin = 12;
const gap = 8;

interface Size {
  width: number;
  height: number;
}

export type PeekSide = 'below' | 'above';

/** Returns `below`, unless the panel doesn't fit there and has more room above the session. */
export function peekSide(
  anchor: Pick<DOMRect, 'top' | 'bottom'>,
  panel: Size,
  viewport: Size,
): PeekSide {
  const below = viewport.height - anchor.bottom - gap - margin;
  const above = anchor.top - gap - margin;
  return panel.height <= below || below >= above ? 'below' : 'above';
}

/**
 * Returns the position of the panel on the given side of its session. The panel stays inside the window, even if the
 * session is scrolled out of view.
 */
export function peekPlace(
  anchor: Pick<DOMRect, 'top' | 'bottom' | 'left'>,
  panel: Size,
  viewport: Size,
  side: PeekSide,
): { left: number; top: number; maxHeight: number } {
  const lowest = Math.max(margin, viewport.height - margin - panel.height);
  const top = side === 'below' ? anchor.bottom + gap : anchor.top - gap - panel.height;
  const rightmost = Math.max(margin, viewport.width - margin - panel.width);
  return {
    left: Math.round(clamp(anchor.left, margin, rightmost)),
    top: Math.round(clamp(top, margin, lowest)),
    maxHeight: Math.round(viewport.height - 2 * margin),
  };
}
