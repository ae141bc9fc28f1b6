const longest = 120_000;

/**
 * How long to wait before the next look for something that has been awaited `since` then, in milliseconds. What has taken
 * minutes may take days: the device that recorded it may have gone away.
 */
export const delayOfLook = (since: number, shortest: number): number =>
  Math.max(shortest, Math.min((performance.now() - since) / 10, longest));
