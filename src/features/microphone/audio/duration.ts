const isLength = (seconds: number | undefined): seconds is number =>
  seconds !== undefined && Number.isFinite(seconds) && seconds > 0;

/** Returns the longer of both durations in whole seconds, or `fallback` if both are missing. */
export function recordingDurationSeconds(
  measured: number | undefined,
  hinted: number | undefined,
  fallback: number,
): number {
  const lengths = [measured, hinted].filter(isLength);
  if (lengths.length > 0) return Math.ceil(Math.max(...lengths));
  return isLength(fallback) ? Math.ceil(fallback) : 0;
}
