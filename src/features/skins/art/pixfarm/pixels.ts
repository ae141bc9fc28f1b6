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

/**
 * Reads a picture in which each character is a pixel, written row by row. Returns one SVG path for each of the given
 * characters.
 */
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
