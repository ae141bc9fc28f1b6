type CommonLine = [oldIndex: number, newIndex: number];

/**
 * The maximum size of the table in `longestCommonLines`. In longer texts, the changed part counts as entirely
 * different.
 */
export const maxDiffCells = 4_000_000;

/** Returns the lines that both versions of a text have in common, in order. */
export function commonLines(before: string[], after: string[]): CommonLine[] {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let end = 0;
  while (end < shorter - start && before.at(-1 - end) === after.at(-1 - end)) end += 1;

  const run = (length: number, oldStart: number, newStart: number) =>
    Array.from({ length }, (_, index): CommonLine => [oldStart + index, newStart + index]);
  const between = longestCommonLines(
    before.slice(start, before.length - end),
    after.slice(start, after.length - end),
  );
  return [
    ...run(start, 0, 0),
    ...between.map(([old, now]): CommonLine => [start + old, start + now]),
    ...run(end, before.length - end, after.length - end),
  ];
}

/**
 * Finds the longest common subsequence of two lists of lines. Between equally long ones it prefers earlier old lines.
 */
function longestCommonLines(oldLines: string[], newLines: string[]): CommonLine[] {
  if (oldLines.length * newLines.length > maxDiffCells) return [];
  const [before, after] = numberLines(oldLines, newLines);
  // For each pair of positions: how many lines the rest of both texts has in common.
  const width = after.length + 1;
  const common = new Uint32Array((before.length + 1) * width);
  for (let old = before.length - 1; old >= 0; old -= 1) {
    for (let now = after.length - 1; now >= 0; now -= 1) {
      const cell = old * width + now;
      common[cell] =
        before[old] === after[now]
          ? common[cell + width + 1]! + 1
          : Math.max(common[cell + width]!, common[cell + 1]!);
    }
  }

  const found: CommonLine[] = [];
  let old = 0;
  let now = 0;
  while (old < before.length && now < after.length) {
    const cell = old * width + now;
    if (before[old] === after[now]) {
      found.push([old, now]);
      old += 1;
      now += 1;
    } else if (common[cell + 1]! >= common[cell + width]!) now += 1;
    else old += 1;
  }
  return found;
}

/** Replaces each line by a number, because numbers compare faster than strings. Equal lines get equal numbers. */
function numberLines(before: string[], after: string[]) {
  const numbers = new Map([...before, ...after].map((line, index) => [line, index]));
  const numbersOf = (lines: string[]) => Uint32Array.from(lines, (line) => numbers.get(line)!);
  return [numbersOf(before), numbersOf(after)] as const;
}
