import { afterDay } from '#i18n/afterDay.ts';

interface Item {
  sign: string;
  number: number;
  /** How much wider its number has become: the lines below that belong to it stand as much further in. */
  wider: number;
}

/** Gives the items of lists other numbers, and leaves dates. `count` is told the number above in the same list. */
function withNumbers(lines: string[], count: (number: number, above?: number) => number): string[] {
  /** The items that a line may follow or belong to, by how far they stand in. */
  const items = new Map<number, Item>();
  return lines.map((line) => {
    const [marker, blanks = '', written, sign = ''] = /^(\s*)(?:(\d+)([.)])\s+)?/.exec(line)!;
    const above = items.get(blanks.length);
    const isItem = written && !afterDay.test(line.slice(marker.length));
    for (const depth of items.keys()) if (depth >= blanks.length) items.delete(depth);
    const inset = ' '.repeat([...items.values()].reduce((sum, { wider }) => sum + wider, 0));
    if (!isItem) return inset + line;
    const number = count(Number(written), above?.sign === sign ? above.number : undefined);
    const wider = Math.max(0, String(number).length - written.length);
    items.set(blanks.length, { sign, number, wider });
    return `${inset}${blanks}${number}${line.slice(blanks.length + written.length)}`;
  });
}

function isCounted(lines: string[]): boolean {
  let counted = true;
  withNumbers(lines, (number, above = number - 1) => {
    counted &&= number === above + 1;
    return number;
  });
  return counted;
}

/** Lets the items of numbered lists follow one another as they did in each of the texts that were put together. */
export const countOn = (lines: string[], versions: string[][]): string[] =>
  versions.every(isCounted)
    ? withNumbers(lines, (number, above) => (above === undefined ? number : above + 1))
    : lines;
