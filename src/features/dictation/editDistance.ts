/** Returns how many characters must be inserted, deleted or replaced to turn one text into the other. */
export function editDistance(from: string, to: string): number {
  const target = [...to];
  let distances = [0, ...target.map((_, index) => index + 1)];
  for (const [row, character] of [...from].entries()) {
    const next = [row + 1];
    for (const [column, targetCharacter] of target.entries()) {
      const changed = distances[column]! + (character === targetCharacter ? 0 : 1);
      next.push(Math.min(changed, distances[column + 1]! + 1, next[column]! + 1));
    }
    distances = next;
  }
  return distances.at(-1)!;
}
