/**
 * The longest time between a press and the start of its action (`begin`), and the longest pause after which an
 * interrupted action continues by itself (`continue`).
 */
const longestMs = { begin: 60_000, continue: 10 * 60_000 };

/** Returns how much longer an action may start or continue without another press. Negative if it no longer may. */
export const stillWantedMs = (to: keyof typeof longestMs, since: number): number =>
  since + longestMs[to] - Date.now();

/**
 * Whether an action may still start or continue without another press. `since` is the time of the press or
 * interruption.
 */
export const isStillWanted = (to: keyof typeof longestMs, since: number): boolean =>
  stillWantedMs(to, since) >= 0;
