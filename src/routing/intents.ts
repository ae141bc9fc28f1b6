import { isRecord } from '#base/isRecord.ts';

/** Returns the navigation state that makes the record page start a recording at once. */
export const startRecordingState = () => ({ shellStartRecording: Date.now() });

/**
 * Returns when the user pressed "Record", in milliseconds since 1970. Undefined if the state doesn't ask for a
 * recording.
 */
export function startRecordingAskedAt(state: unknown): number | undefined {
  const askedAt = isRecord(state) ? state.shellStartRecording : undefined;
  return typeof askedAt === 'number' ? askedAt : undefined;
}

/** A source that an answer of the assistant cites. */
interface Citation {
  source: string;
  external_id: string;
  title?: string;
  source_anchor?: { kind: string; segment_ids?: string[] };
}

export interface MomentReference {
  kind: 'moment';
  momentId: number;
  title: string;
  segmentIds: string[];
}

/**
 * Returns the moment and the transcript segments that a citation refers to. Undefined for a citation of another source.
 */
export function citationMomentReference(citation: Citation): MomentReference | undefined {
  const { source, external_id, title = '', source_anchor } = citation;
  if (source !== 'vorlane_moment' || !/^\d+$/.test(external_id)) return undefined;
  const cited = source_anchor?.kind === 'moment_transcript' ? source_anchor.segment_ids : undefined;
  return { kind: 'moment', momentId: Number(external_id), title, segmentIds: cited ?? [] };
}
