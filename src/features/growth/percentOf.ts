/** Nothing of nothing is nothing. */
export const percentOf = (part: number, whole: number): number =>
  whole > 0 ? (part / whole) * 100 : 0;
