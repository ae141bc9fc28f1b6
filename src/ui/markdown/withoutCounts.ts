const counts = /^[^\S\n]*(\d+)[.)][^\S\n]+(?!\d+[.)])/gm;

/** Takes the numbers away that do nothing but count the items of a list. Those of dates and clauses stay. */
export function withoutCounts(markdown: string): string {
  const numbers = [...markdown.matchAll(counts)].map(([, number]) => Number(number));
  const isList = numbers.length > 1 && numbers.every((number, place) => number === place + 1);
  return isList ? markdown.replace(counts, '') : markdown;
}
