/** How many milliseconds to wait after so many failures: each doubles the wait of the first, up to the longest. */
export const backoffDelay = (failures: number, first = 1000, longest = 30_000): number =>
  Math.min(longest, first * 2 ** failures);
