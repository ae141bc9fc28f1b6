const counts = /^[^\S\n]*(\d+)[.)][^\S\n]+(?!\d+[.)])/gm;

/** Removes the numbers of a list that counts 1, 2, 3. Other numbers, such as those of dates and clauses, stay. */
export function withoutCounts(markdown: string): string {
  const numbers = [...markdown.matchAll(counts)].map(([, number]) => Number(number));
  const isList = numbers.length > 1 && numbers.every((number, index) => number === index + 1);
  return isList ? markdown.replace(counts, '') : markdown;
}
