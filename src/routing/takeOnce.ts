/** When each of the presses was that some page has taken up. */
const taken = new Set<number>();

/**
 * Whether nobody has taken up yet what the user asked for then on another page. Whoever goes on at once leaves it in the
 * history, and finds it there at Back.
 */
export function takeOnce(askedAt: number): boolean {
  const isFirst = !taken.has(askedAt);
  taken.add(askedAt);
  return isFirst;
}
