import { isRecord } from '#base/isRecord.ts';

/** The navigation state that asks the recording home to start recording at once. */
export const startRecordingState = () => ({ shellStartRecording: Date.now() });

/** When it was asked to, in milliseconds since the epoch. */
export function startRecordingAskedAt(state: unknown): number | undefined {
  const askedAt = isRecord(state) ? state.shellStartRecording : undefined;
  return typeof askedAt === 'number' ? askedAt : undefined;
}

/** What an answer of the assistant cites. */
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

/** The moment that a citation points to, with the cited places of its transcript; nothing for any other source. */
export function citationMomentReference(citation: Citation): MomentReference | undefined {
  const { source, external_id, title = '', source_anchor } = citation;
  if (source !== 'vorlane_moment' || !/^\d+$/.test(external_id)) return undefined;
  const cited = source_anchor?.kind === 'moment_transcript' ? source_anchor.segment_ids : undefined;
  return { kind: 'moment', momentId: Number(external_id), title, segmentIds: cited ?? [] };
}
