const gap = 6;
const margin = 8;

interface Size {
  width: number;
  height: number;
}

const within = (start: number, length: number, room: number): number =>
  Math.max(margin, Math.min(start, room - margin - length));

/** Above the anchor, below it where there is no room, and never beyond the edges of the page. */
export function hintPosition(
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

/** At the end of a row in a column of rows, where it covers none of them. */
export const hintPositionBeside = (
  row: Pick<DOMRect, 'top' | 'height'>,
  column: Pick<DOMRect, 'right'>,
  hint: Size,
  page: Size,
): { left: number; top: number } => ({
  left: within(column.right + gap, hint.width, page.width),
  top: within(row.top + row.height / 2 - hint.height / 2, hint.height, page.height),
});
