const gap = 6;
const margin = 8;

/** Above the anchor, below it where there is no room, and never beyond the edges of the page. */
export function hintPosition(
  anchor: Pick<DOMRect, 'left' | 'top' | 'bottom' | 'width'>,
  hint: { width: number; height: number },
  pageWidth: number,
): { left: number; top: number } {
  const centred = anchor.left + anchor.width / 2 - hint.width / 2;
  const above = anchor.top - gap - hint.height;
  return {
    left: Math.max(margin, Math.min(centred, pageWidth - margin - hint.width)),
    top: above >= margin ? above : anchor.bottom + gap,
  };
}
