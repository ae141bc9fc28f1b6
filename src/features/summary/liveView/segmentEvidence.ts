import { createContext } from 'react';
import { growingReader } from '#base/growingReader.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/** Finds the transcript lines that are evidence for a live summary. */
export interface SegmentEvidence {
  get: (segmentId: string) => LiveTranscriptSegment | undefined;
}

export const LiveSegmentEvidenceContext = createContext<SegmentEvidence>({ get: () => undefined });

/**
 * Returns a function that creates a finder for the lines of a growing transcript. The finder is replaced only when
 * necessary, because each new finder renders the whole summary again.
 */
export function segmentFinder(): (lines: readonly LiveTranscriptSegment[]) => SegmentEvidence {
  const index = growingReader(
    () => new Map<string, LiveTranscriptSegment>(),
    (byId, line: LiveTranscriptSegment) => {
      if (line.segment_id) byId.set(line.segment_id, line);
    },
  );
  const missed = new Set<string>();
  let searched: ReadonlyMap<string, LiveTranscriptSegment> | undefined;
  let finder: SegmentEvidence;

  return (lines) => {
    const linesById = index(lines);
    if (linesById === searched && ![...missed].some((id) => linesById.has(id))) return finder;
    searched = linesById;
    missed.clear();
    finder = {
      get(segmentId) {
        const line = linesById.get(segmentId);
        if (!line) missed.add(segmentId);
        return line;
      },
    };
    return finder;
  };
}
