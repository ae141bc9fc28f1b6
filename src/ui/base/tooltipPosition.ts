const gap = 6;
const margin = 8;

interface Size {
  width: number;
  height: number;
}

const within = (start: number, length: number, room: number): number =>
  Math.max(margin, Math.min(start, room - margin - length));

/** Returns a position above the anchor, or below if there is no room above, and always inside the page. */
export function tooltipPosition(
  anchor: Pick<DOMRect, 'left' | 'top' | 'bottom' | 'width'>,
  hint: Size,
  page: Size,
): { left: number; top: number } {
  const above = anchor.top - gap - hint.height;
  return {
    left: within(anchor.left + anchor.width / 2 - hint.width / 2, hint.width, page.width),
    top: above >= margin ? above : anchor.bottom + gap,
  };
}

/** Returns a position beside a column of rows, so that the tooltip of one row doesn't cover the others. */
export const tooltipPositionBeside = (
  row: Pick<DOMRect, 'top' | 'height'>,
  column: Pick<DOMRect, 'right'>,
  hint: Size,
  page: Size,
): { left: number; top: number } => ({
  left: within(column.right + gap, hint.width, page.width),
  top: within(row.top + row.height / 2 - hint.height / 2, hint.height, page.height),
});
