/** The times of all requests that a page has already handled. */
const taken = new Set<number>();

/**
 * Returns true only for the first call with a time. Otherwise, Back could start the same recording or question again.
 */
export function takeOnce(askedAt: number): boolean {
  const isFirst = !taken.has(askedAt);
  taken.add(askedAt);
  return isFirst;
}
