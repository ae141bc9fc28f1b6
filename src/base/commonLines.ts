type CommonLine = [oldIndex: number, newIndex: number];

/** Texts with more changed lines, old times new, are not searched for what they have in common in between. */
export const maxDiffCells = 4_000_000;

/** The lines that a text has kept, in their order. */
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

/** As many lines as both have in the same order. Where there is a choice, the earlier old line is kept. */
function longestCommonLines(oldLines: string[], newLines: string[]): CommonLine[] {
  if (oldLines.length * newLines.length > maxDiffCells) return [];
  const [before, after] = numberLines(oldLines, newLines);
  // How many lines the rests of both texts have in common, for every two places where the rests begin.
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

/** Equal lines get equal numbers, which compare faster than texts. */
function numberLines(before: string[], after: string[]) {
  const numbers = new Map([...before, ...after].map((line, index) => [line, index]));
  const numbersOf = (lines: string[]) => Uint32Array.from(lines, (line) => numbers.get(line)!);
  return [numbersOf(before), numbersOf(after)] as const;
}
