interface TimedSegment {
  segment_id: string;
  start_ms: number;
  text?: string;
}

const inOrder = new WeakMap<readonly TimedSegment[], TimedSegment[]>();

function spokenInOrder(segments: readonly TimedSegment[]): TimedSegment[] {
  const sortedBefore = inOrder.get(segments);
  if (sortedBefore) return sortedBefore;
  const sorted = segments
    .filter(({ start_ms, text }) => Number.isFinite(start_ms) && text?.trim() !== '')
    .toSorted((one, other) => one.start_ms - other.start_ms);
  inOrder.set(segments, sorted);
  return sorted;
}

/**
 * Returns the id of the segment that is spoken at a time in milliseconds. During a silence, this is the previous
 * segment.
 */
export function activeSegmentAt(
  segments: readonly TimedSegment[],
  time: number,
): string | undefined {
  if (!Number.isFinite(time)) return undefined;
  const spoken = spokenInOrder(segments);
  let begun = 0;
  let end = spoken.length;
  while (begun < end) {
    const middle = (begun + end) >> 1;
    if (spoken[middle]!.start_ms <= time) begun = middle + 1;
    else end = middle;
  }
  return spoken[begun - 1]?.segment_id;
}
