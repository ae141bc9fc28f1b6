/**
 * Returns how many milliseconds to wait before the next retry. The delay doubles with each failure, up to `longest`.
 */
export const backoffDelay = (failures: number, first = 1000, longest = 30_000): number =>
  Math.min(longest, first * 2 ** failures);
