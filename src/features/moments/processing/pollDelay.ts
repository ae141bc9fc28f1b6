const longestDelayMs = 120_000;

/**
 * Returns the delay before the next poll, in milliseconds. The delay grows with the time since `since`, because some
 * results take days.
 */
export const pollDelay = (since: number, shortest: number): number =>
  Math.max(shortest, Math.min((performance.now() - since) / 10, longestDelayMs));
