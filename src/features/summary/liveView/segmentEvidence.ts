import { createContext } from 'react';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { growingReader } from '#base/growingReader.ts';

/** The lines that a live summary can show as its evidence. */
export interface SegmentEvidence {
  get: (segmentId: string) => LiveTranscriptSegment | undefined;
}

export const LiveSegmentEvidenceContext = createContext<SegmentEvidence>({ get: () => undefined });

/**
 * Finds lines in a transcript that grows. The finder stays the same until it has an answer that it did not have before,
 * so that a summary is not drawn again with every line.
 */
export function segmentFinder(): (lines: readonly LiveTranscriptSegment[]) => SegmentEvidence {
  const index = growingReader(
    () => new Map<string, LiveTranscriptSegment>(),
    (known, line: LiveTranscriptSegment) => {
      if (line.segment_id) known.set(line.segment_id, line);
    },
  );
  const missed = new Set<string>();
  let searched: ReadonlyMap<string, LiveTranscriptSegment> | undefined;
  let finder: SegmentEvidence;

  return (lines) => {
    const known = index(lines);
    if (known === searched && ![...missed].some((id) => known.has(id))) return finder;
    searched = known;
    missed.clear();
    finder = {
      get(segmentId) {
        const line = known.get(segmentId);
        if (!line) missed.add(segmentId);
        return line;
      },
    };
    return finder;
  };
}
