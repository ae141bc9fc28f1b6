/** The times of all requests that a page has already handled. */
const taken = new Set<number>();

/**
 * Returns true for the first caller with this time, and false for all later ones. A navigation state stays in the
 * browser's history, so Back would otherwise start the same recording or question again.
 */
export function takeOnce(askedAt: number): boolean {
  const isFirst = !taken.has(askedAt);
  taken.add(askedAt);
  return isFirst;
}
