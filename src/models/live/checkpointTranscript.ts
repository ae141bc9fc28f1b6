/*
 * Loads the transcript of one checkpoint page by page. loadCheckpointTranscript follows the page
 * tokens, while readPage fetches a single page and checks that it belongs to the checkpoint.
 * Segments are returned only after the last page has passed, so a caller gets the whole transcript
 * or an error.
 */
import { GetRunTranscriptResponseSchema } from '#schema/agent/summary/v1/run_transcript_pb.ts';
import {
  type MomentTranscript,
  MomentTranscriptSchema,
  type TranscriptSegment,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { equals } from '#schema/runtime.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';

/** A point in a run at which the service has taken a snapshot. */
export interface Checkpoint {
  runId: string;
  id: string;
  /**
   * Serves as the name of the query parameter, and decides which id in the reply must equal `id`.
   */
  kind: 'recording_checkpoint_id' | 'observer_checkpoint_id';
  transcriptRevision: bigint;
  speakerMapRevision: bigint;
}

async function readPage(
  { runId, id, kind, ...revisions }: Checkpoint,
  pageToken: string,
  signal: AbortSignal,
) {
  // The first page has an empty token, which is sent as undefined.
  const page = await apiCall('GET', path`/summary/runs/${runId}/transcript`, {
    query: { [kind]: id, 'page.page_token': pageToken || undefined },
    reply: GetRunTranscriptResponseSchema,
    signal,
  });
  const { transcript, pageInfo } = page;
  const foundId =
    kind === 'recording_checkpoint_id' ? page.recordingCheckpointId : page.observerCheckpointId;
  // The revisions count too: the same run at another revision would mix different states of the
  // transcript.
  const isOfCheckpoint =
    foundId === id &&
    transcript?.runId === runId &&
    transcript.revision === revisions.transcriptRevision &&
    transcript.speakerMapRevision === revisions.speakerMapRevision;
  if (!isOfCheckpoint) throw new Error('Transcript does not belong to checkpoint');
  return { transcript, pageInfo };
}

/**
 * Segments differ from page to page, so they are emptied before the pages are compared.
 */
const withoutSegments = (transcript: MomentTranscript): MomentTranscript => ({
  ...transcript,
  segments: [],
});

/** Loads the complete transcript of a snapshot. Throws if its pages don't match, or contain the same segment twice. */
export async function loadCheckpointTranscript(
  checkpoint: Checkpoint,
  signal: AbortSignal,
): Promise<TranscriptSegment[]> {
  const segments = new Map<string, TranscriptSegment>();
  const tokens = new Set<string>();
  let frame: MomentTranscript | undefined;
  let token = '';
  do {
    const { transcript, pageInfo } = await readPage(checkpoint, token, signal);
    const metadata = withoutSegments(transcript);
    // The first page sets the frame, and later pages are compared with it.
    frame ??= metadata;
    if (!equals(MomentTranscriptSchema, metadata, frame))
      throw new Error('Transcript metadata changed between pages');
    for (const segment of transcript.segments) {
      if (!segment.segmentId || segments.has(segment.segmentId))
        throw new Error('Duplicate checkpoint transcript segment');
      segments.set(segment.segmentId, segment);
    }
    token = pageInfo?.hasMore ? pageInfo.nextPageToken : '';
    // An empty token would end the loop too early, and a repeated one could keep it running
    // forever.
    if (pageInfo?.hasMore && (!token || tokens.has(token)))
      throw new Error('Invalid checkpoint transcript cursor');
    tokens.add(token);
  } while (token);
  // A Map keeps the order of insertion, so the segments stay in page order.
  return [...segments.values()];
}
