const parseDottedVersion = (version: string): number[] | undefined =>
  /^\d+(\.\d+)*$/.test(version) ? version.split('.').map(Number) : undefined;

/**
 * Whether a version such as "1.10.2" is newer than another. Missing parts count as 0. A text in any other format is
 * never newer.
 */
export function isNewerVersion(candidate: string, current: string): boolean {
  const [ours, theirs] = [parseDottedVersion(current), parseDottedVersion(candidate)];
  if (!ours || !theirs) return false;
  const length = Math.max(ours.length, theirs.length);
  for (let part = 0; part < length; part += 1) {
    const difference = (theirs[part] ?? 0) - (ours[part] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return false;
}
