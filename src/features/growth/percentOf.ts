/** Returns 0 when `whole` is 0, to avoid dividing by zero. */
export const percentOf = (part: number, whole: number): number =>
  whole > 0 ? (part / whole) * 100 : 0;
