interface Size {
  width: number;
  height: number;
}

export const defaultSize: Size = { width: 760, height: 520 };
export const collapsedSize: Size = { width: 360, height: 76 };
export const expandedLimits = { minWidth: 320, minHeight: 280, resizable: true };
export const collapsedLimits = { minWidth: 360, minHeight: 76, resizable: false };

/** Returns the new left or upper edge of a window whose right or lower edge stays in place. */
function beginOf(begin: number, length: number, newLength: number): number {
  const moved = begin + length - newLength;
  // A negative position is on another screen, so leave it as it is.
  return begin < 0 ? moved : Math.max(moved, 0);
}

/** Returns the bounds of a window with a new size. Its lower right corner stays in place. */
export const resizedBounds = (
  { x, y, width, height }: Size & { x: number; y: number },
  size: Size,
) => ({
  x: beginOf(x, width, size.width),
  y: beginOf(y, height, size.height),
  ...size,
});
