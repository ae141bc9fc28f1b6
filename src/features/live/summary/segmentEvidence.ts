import { createContext } from 'react';
import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';

export type SegmentEvidence = ReadonlyMap<string, LiveTranscriptSegment>;

/** The lines that a live summary can show as its evidence, by their segment id. */
export const LiveSegmentEvidenceContext = createContext<SegmentEvidence>(new Map());
