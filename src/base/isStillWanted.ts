/** How long a press may take to begin something, and a break after which it goes on by itself. */
const longestMs = { begin: 60_000, goOn: 10 * 60_000 };

/**
 * Whether what somebody wanted then may still open a microphone, a camera or an audience now. What is older keeps its
 * button, and waits for a new press.
 */
export const isStillWanted = (to: keyof typeof longestMs, since: number): boolean =>
  Date.now() - since <= longestMs[to];
