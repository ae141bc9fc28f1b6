/*
 * Chooses which outline of one icon morphs into which outline of another. The outlines become a
 * cost matrix, and an assignment function turns that matrix into a list that holds, at index
 * `row`, the column for that row. Small matrices are searched exhaustively, with hopeless branches
 * cut off early. Larger ones get a quick approximation, which may cost more than the best
 * assignment.
 */
import { morphEngineConstants } from './constants.ts';
import { centroid, polylineLength } from './points.ts';

export type CostMatrix = readonly (readonly number[])[];

const { lengthWeight, exhaustivePairingLimit, exhaustiveSharingLimit } = morphEngineConstants;

/**
 * Returns the cost of turning the outline of each row into the outline of each column: their distance plus their
 * weighted difference in length.
 */
export function subpathCostMatrix(
  rows: readonly Float64Array[],
  columns: readonly Float64Array[],
): number[][] {
  const measure = (points: Float64Array) => ({
    centre: centroid(points),
    length: polylineLength(points),
  });
  const targets = columns.map(measure);
  return rows
    .map(measure)
    .map((row) =>
      targets.map(
        (column) =>
          Math.hypot(row.centre.x - column.centre.x, row.centre.y - column.centre.y) +
          lengthWeight * Math.abs(row.length - column.length),
      ),
    );
}

/** Assigns a different column to each row, at the lowest total cost. */
export function assignSubpathsBijective(cost: CostMatrix): number[] {
  const size = cost.length;
  if (size > exhaustivePairingLimit) return cheapestPairsFirst(cost);

  const columns = [...cost.keys()];
  let best = columns;
  let bestCost = Infinity;
  const search = (row: number, soFar: number) => {
    // A partial sum that already reaches the best total can't win, provided that no cost is
    // negative. On a tie, the assignment found first stays.
    if (soFar >= bestCost) return;
    if (row === size) {
      best = [...columns];
      bestCost = soFar;
      return;
    }
    // The columns before `row` are fixed. The first swap tries one of the rest at `row`, and the
    // second restores the order for the next try.
    for (let other = row; other < size; other++) {
      swap(columns, row, other);
      search(row + 1, soFar + cost[row]![columns[row]!]!);
      swap(columns, row, other);
    }
  };
  search(0, 0);
  return best;
}

function swap(list: number[], i: number, j: number) {
  [list[i], list[j]] = [list[j]!, list[i]!];
}

function cheapestPairsFirst(cost: CostMatrix): number[] {
  const pairs = cost.flatMap((row, i) => row.map((price, j) => ({ price, row: i, column: j })));
  const columns: number[] = [];
  const takenColumns = new Set<number>();
  for (const { row, column } of pairs.toSorted((a, b) => a.price - b.price)) {
    if (columns[row] !== undefined || takenColumns.has(column)) continue;
    columns[row] = column;
    takenColumns.add(column);
  }
  return columns;
}

/**
 * Assigns a column to each row, at the lowest total cost, so that every column is used. There must be at least as many
 * rows as columns.
 */
export function assignSubpathsSurjective(cost: CostMatrix): number[] {
  const rows = cost.length;
  const columns = cost[0]!.length;
  if (rows < columns) throw new Error('morphicons: no valid surjection (B < S)');
  if (columns ** rows > exhaustiveSharingLimit) return cheapestWithRepair(cost);

  const chosen: number[] = [];
  const uses = cost[0]!.map(() => 0);
  let unused = columns;
  let best: number[] = [];
  let bestCost = Infinity;
  const search = (row: number, soFar: number) => {
    // Each remaining row can use up at most one unused column, so a branch with 2 unused columns
    // and 1 row left is abandoned.
    if (soFar >= bestCost || unused > rows - row) return;
    if (row === rows) {
      best = [...chosen];
      bestCost = soFar;
      return;
    }
    for (let column = 0; column < columns; column++) {
      chosen[row] = column;
      if (uses[column]!++ === 0) unused--;
      search(row + 1, soFar + cost[row]![column]!);
      if (--uses[column]! === 0) unused++;
    }
  };
  search(0, 0);
  return best;
}

function cheapestWithRepair(cost: CostMatrix): number[] {
  const chosen = cost.map((row) => row.indexOf(Math.min(...row)));
  for (const free of cost[0]!.keys()) {
    if (chosen.includes(free)) continue;
    const extra = (row: number) => cost[row]![free]! - cost[row]![chosen[row]!]!;
    // Only a row that shares its column may move, or its old column would become unused. While a
    // column is free, at least two rows share one, because there are no fewer rows than columns,
    // so `reduce` never gets an empty list.
    const movable = [...chosen.keys()].filter(
      (row) => chosen.indexOf(chosen[row]!) !== chosen.lastIndexOf(chosen[row]!),
    );
    const cheapest = movable.reduce((best, row) => (extra(row) < extra(best) ? row : best));
    chosen[cheapest] = free;
  }
  return chosen;
}
