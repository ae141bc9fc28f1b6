/** The outline of every cell of a picture that holds the mark, one path for each run in a row. */
const runsOf = (rows: readonly string[], mark: string): string =>
  rows
    .flatMap((row, y) =>
      [...row.matchAll(new RegExp(`${mark}+`, 'g'))].map(
        ({ index, 0: run }) => `M${index} ${y}h${run.length}v1h-${run.length}Z`,
      ),
    )
    .join('');

/** Reads a picture of 16 by 16 cells, written row by row, as one path for each of its marks. */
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
