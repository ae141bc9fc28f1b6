const parseDottedVersion = (version: string): number[] | undefined =>
  /^\d+(\.\d+)*$/.test(version) ? version.split('.').map(Number) : undefined;

/** Compares dotted numbers part by part, a missing part being 0. Whatever else a version may be, it is never newer. */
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
