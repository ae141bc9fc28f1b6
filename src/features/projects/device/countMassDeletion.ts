interface Content {
  sha256: string;
}

const muchAtOnce = 10;

/**
 * How many contents one side would lose because the other has lost them, if that is much of what there is: the disk may
 * not be the right one, or the service not well.
 */
export function countMassDeletion(
  gone: readonly Content[],
  left: readonly Content[],
  total: number,
): number {
  const held = new Set(left.map(({ sha256 }) => sha256));
  const lost = gone.filter(({ sha256 }) => !held.has(sha256)).length;
  const isMuch = left.length === 0 || (lost >= muchAtOnce && lost * 2 >= total);
  return isMuch ? lost : 0;
}
