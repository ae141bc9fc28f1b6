/**
 * `begin` is how long after a press its action may still start. `goOn` is the longest pause after which an interrupted
 * action may continue by itself.
 */
const longestMs = { begin: 60_000, goOn: 10 * 60_000 };

/**
 * Whether a press at the time `since` may still open a microphone, a camera or a broadcast. If it is too old, the user
 * has to press again.
 */
export const isStillWanted = (to: keyof typeof longestMs, since: number): boolean =>
  Date.now() - since <= longestMs[to];
