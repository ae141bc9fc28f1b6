/** A line of the result: the thing that was measured, its value, and the goal. */
export interface Measurement {
  what: string;
  /** A number, or two numbers to compare: the value of the client and that of the reference, such as "3% / 2%". */
  value: string;
  /**
   * A number, alone or after "at most", "at least" or "under". Also "up to 1% more", if the value may exceed the
   * reference by that much, or "none".
   */
  goal: string;
}

export function meetsGoal({ value, goal }: Pick<Measurement, 'value' | 'goal'>): boolean {
  const [figure = NaN, reference = NaN] = value.split(' / ').map(Number.parseFloat);
  const [, kind, wanted] = /^(\D*)(.*)/.exec(goal)!;
  const bound = Number.parseFloat(wanted!);
  switch (kind!.trim()) {
    case 'none':
      return true;
    case 'up to':
      return figure <= reference + bound;
    case 'at most':
      return figure <= bound;
    case 'at least':
      return figure >= bound;
    case 'under':
      return figure < bound;
    default:
      return figure === bound;
  }
}

export const percent = (share: number) => `${(share * 100).toFixed(0)}%`;

export function median(values: number[]): number {
  const sorted = values.toSorted((one, other) => one - other);
  return sorted[Math.floor(sorted.length / 2)]!;
}
