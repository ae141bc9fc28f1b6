/** The times of all requests that a page has already handled. */
const taken = new Set<number>();

/**
 * Returns true for the first call with a time, and false for all later calls with the same time. A navigation state
 * stays in the browser's history, so Back would otherwise start the same recording or question again.
 */
export function takeOnce(askedAt: number): boolean {
  const isFirst = !taken.has(askedAt);
  taken.add(askedAt);
  return isFirst;
}
