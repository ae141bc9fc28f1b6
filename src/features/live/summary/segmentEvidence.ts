import { createContext } from 'react';
import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';
import { growingReader } from '../growingList.ts';

/** The lines that a live summary can show as its evidence. */
export interface SegmentEvidence {
  get: (segmentId: string) => LiveTranscriptSegment | undefined;
}

export const LiveSegmentEvidenceContext = createContext<SegmentEvidence>({ get: () => undefined });

/** Finds lines in a transcript that grows. */
export function segmentFinder(): (lines: readonly LiveTranscriptSegment[]) => SegmentEvidence {
  const index = growingReader(
    () => new Map<string, LiveTranscriptSegment>(),
    (known, line: LiveTranscriptSegment) => {
      if (line.segment_id) known.set(line.segment_id, line);
    },
  );
  return (lines) => {
    const known = index(lines);
    return { get: (segmentId) => known.get(segmentId) };
  };
}
