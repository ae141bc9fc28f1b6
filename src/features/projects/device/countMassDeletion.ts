interface Content {
  sha256: string;
}

const suspiciousCount = 10;

/**
 * Returns how many contents one side would lose in a sync, or 0 if this is only a small part. A large loss may mean
 * that the wrong disk is connected.
 */
export function countMassDeletion(
  deleted: readonly Content[],
  remaining: readonly Content[],
  total: number,
): number {
  const remainingHashes = new Set(remaining.map(({ sha256 }) => sha256));
  const lost = deleted.filter(({ sha256 }) => !remainingHashes.has(sha256)).length;
  const isSuspicious = remaining.length === 0 || (lost >= suspiciousCount && lost * 2 >= total);
  return isSuspicious ? lost : 0;
}
