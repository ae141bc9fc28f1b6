interface Content {
  sha256: string;
}

const suspiciousCount = 10;

/**
 * Returns how many contents one side would lose because the other side no longer has them. Returns 0 unless this is a
 * large part of all contents. So many losses may mean that the wrong disk is connected, or that the service has a
 * fault.
 */
export function countMassDeletion(
  gone: readonly Content[],
  left: readonly Content[],
  total: number,
): number {
  const held = new Set(left.map(({ sha256 }) => sha256));
  const lost = gone.filter(({ sha256 }) => !held.has(sha256)).length;
  const isSuspicious = left.length === 0 || (lost >= suspiciousCount && lost * 2 >= total);
  return isSuspicious ? lost : 0;
}
