const most = 8;

/** The moments that the user worked on last, the newest at the end. */
export function trackMoments(
  tracked: readonly number[],
  active: readonly (number | undefined)[],
): number[] {
  const all = new Set([...tracked, ...active.filter((id) => id !== undefined)]);
  return [...all].slice(-most);
}
