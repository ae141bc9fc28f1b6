import type { DiffLine } from './diffLines.ts';

export interface SplitRow {
  before?: DiffLine;
  after?: DiffLine;
}

/** Puts each added line into the same row as the removed line that it replaces. */
export function pairSplitRows(lines: DiffLine[]): SplitRow[] {
  const rows: SplitRow[] = [];
  let firstUnpaired = 0;
  for (const line of lines) {
    if (line.kind === 'removed') rows.push({ before: line });
    else if (line.kind === 'added') {
      rows[firstUnpaired] = { ...rows[firstUnpaired], after: line };
      firstUnpaired += 1;
    } else {
      rows.push({ before: line, after: line });
      firstUnpaired = rows.length;
    }
  }
  return rows;
}
