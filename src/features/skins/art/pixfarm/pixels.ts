/**
 * Returns an SVG path for all pixels that are drawn with this character. Neighbouring pixels in a row become one
 * rectangle.
 */
const runsOf = (rows: readonly string[], mark: string): string =>
  rows
    .flatMap((row, y) =>
      [...row.matchAll(new RegExp(`${mark}+`, 'g'))].map(
        ({ index, 0: run }) => `M${index} ${y}h${run.length}v1h-${run.length}Z`,
      ),
    )
    .join('');

/** Converts a picture whose pixels are written as characters. Returns an SVG path for each character in `marks`. */
export function readPixels<Mark extends string>(
  picture: string,
  ...marks: Mark[]
): Record<Mark, string> {
  const rows = picture.trim().split(/\s+/);
  return Object.fromEntries(marks.map((mark) => [mark, runsOf(rows, mark)])) as Record<
    Mark,
    string
  >;
}
