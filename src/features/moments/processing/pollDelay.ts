const longest = 120_000;

/**
 * Returns the delay before the next poll, in milliseconds. The delay grows with the time since `since`. A result that
 * is missing after some minutes may take days, because the device with the recording may be offline.
 */
export const pollDelay = (since: number, shortest: number): number =>
  Math.max(shortest, Math.min((performance.now() - since) / 10, longest));
