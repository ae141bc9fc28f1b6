/**
 * The longest time between a press and the start of its action (`begin`), and the longest pause after which an
 * interrupted action continues by itself (`goOn`).
 */
const longestMs = { begin: 60_000, goOn: 10 * 60_000 };

/**
 * Whether an action may still start or continue without another press. `since` is the time of the press or
 * interruption.
 */
export const isStillWanted = (to: keyof typeof longestMs, since: number): boolean =>
  Date.now() - since <= longestMs[to];
