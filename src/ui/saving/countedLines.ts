import { afterDay } from '#i18n/afterDay.ts';

interface Item {
  sign: string;
  number: number;
  /**
   * How many digits the new number has more than the old one. The other lines of the item are indented by as many
   * additional spaces.
   */
  wider: number;
}

/**
 * Changes the numbers of list items. `count` gets the number of an item and the number of the item above, and returns
 * the new number.
 */
function withNumbers(lines: string[], count: (number: number, above?: number) => number): string[] {
  /** The last item at each indentation. The next line may follow or belong to one of them. */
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

/** Numbers the items of merged lists without gaps, if they were numbered without gaps in all versions. */
export const countOn = (lines: string[], versions: string[][]): string[] =>
  versions.every(isCounted)
    ? withNumbers(lines, (number, above) => (above === undefined ? number : above + 1))
    : lines;
