import type { SectionContents } from '#models/summary/records.ts';

/** Limits for the influence of a text on the width of its column, in characters. */
const leastWeight = 16;
const shortestText = 8;
const longestText = 120;
/** In pixels. */
const narrowestColumn = 80;

const lengthOf = (text = ''): number => Math.min(text.length, longestText);

/** Returns the width of each column in percent, depending on the length of its texts. */
export function columnShares({ columns, rows }: SectionContents['table']): number[] {
  const weights = columns.map(({ id, title }) => {
    const lengths = rows.map(({ cells }) => lengthOf(cells[id]));
    const average = lengths.reduce((sum, length) => sum + length, 0) / Math.max(1, rows.length);
    return leastWeight + Math.max(shortestText, lengthOf(title), average);
  });
  const whole = weights.reduce((sum, weight) => sum + weight, 0);
  return weights.map((weight) => (weight * 100) / whole);
}

/** Returns the smallest width of a table, in pixels, at which all its columns can be read. */
export const leastTableWidth = (shares: readonly number[]): number =>
  Math.ceil((narrowestColumn * 100) / Math.min(...shares));
