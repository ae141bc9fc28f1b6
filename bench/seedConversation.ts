/*
 * Builds the stored records of one conversation: a run, a transcript and the moment that refers to
 * both. All of them hang on one fresh moment number, from which the ids of the run and the
 * segments follow. The caller owns the state, so it also has to close it.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { type Timestamp, timestampNow } from '@bufbuild/protobuf/wkt';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { TranscriptSegmentSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  MomentDetailMessageSchema,
  MomentStatus,
  MomentType,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { State } from '../service/core/state.ts';
import { type Collections, documentIdOf, runIdOf } from '../service/collections.ts';
import { saveTranscript } from '../service/summary/saveTranscript.ts';

const lineMs = 4000;

interface Conversation {
  title: string;
  at?: Timestamp;
  lines: MessageInitShape<typeof TranscriptSegmentSchema>[];
}

/** Adds a conversation to a user's account, with a transcript but no summary. */
export function seedConversation(
  state: State,
  collections: Collections,
  uid: number,
  { title, at = timestampNow(), lines }: Conversation,
) {
  const id = BigInt(state.nextId('moment'));
  const runId = runIdOf(id);
  // The id and the times come after the spread, so they replace any that the caller put into a
  // line.
  const segments = lines.map((line, index) =>
    create(TranscriptSegmentSchema, {
      ...line,
      segmentId: `${runId}-${index}`,
      startMs: BigInt(index * lineMs),
      durationMs: BigInt(lineMs),
    }),
  );
  collections.runs.put(uid, runId, create(RunSchema, { runId, documentId: documentIdOf(id) }));
  saveTranscript(collections, uid, id, segments, at);
  const moment = {
    id,
    title,
    type: MomentType.CONVERSATION,
    status: MomentStatus.DONE,
    durationSec: (lines.length * lineMs) / 1000,
    occurredAt: at,
    createdAt: at,
    updatedAt: at,
    summaryRunId: runId,
    transcriptRevision: 1n,
    processingGeneration: 1n,
  };
  collections.moments.put(uid, id, create(MomentDetailMessageSchema, { moment }));
  // The caller needs both to attach a summary whose statements cite these segments.
  return { runId, segments };
}
