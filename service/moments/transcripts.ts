/*
 * Serves a moment's transcript in pages and applies lists of edits to it. Edits are folded over
 * the segments one after another, without changing the stored list, and the result is then saved
 * together with the corrected quotes. The revision is checked before any of this, so that edits
 * apply to the transcript the client has seen.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
  type TranscriptEdit,
  type TranscriptSegment,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  GetMomentTranscriptRequestSchema,
  GetMomentTranscriptResponseSchema,
  UpdateMomentTranscriptRequestSchema,
  UpdateMomentTranscriptResponseSchema,
} from '#schema/vorlane/moment/v1/transcript_pb.ts';
import type { Controller } from '../controller.ts';
import { expectRevision } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { correctedLines, correctQuotes } from '../profile/quotes.ts';
import { asOwner } from '../projects/momentAccess.ts';
import { changeTranscript } from './changeTranscript.ts';
import { transcriptToRead } from './recordingDevice.ts';

/**
 * Applies an edit to the segments. A new segment is inserted after the segment `afterSegmentId`, or else at the
 * beginning.
 */
function edited(segments: TranscriptSegment[], edit: TranscriptEdit, newId: () => string) {
  const { change, afterSegmentId } = edit;
  if (change.case === 'deleteSegmentId') {
    return segments.filter(({ segmentId }) => segmentId !== change.value);
  }
  // An edit without a change leaves the list as it is.
  if (!change.case) return segments;
  const { segmentId, text, durationMs } = change.value;
  // A duration that is missing or zero is left out of the spread, so a rewritten segment keeps the
  // duration it had.
  const written = {
    text,
    origin: TranscriptSegmentOrigin.USER_EDITED,
    lastEditedAt: timestampNow(),
    ...(durationMs && { durationMs }),
  };
  // An id means that an existing segment is rewritten in place, keeping its start and speaker. If
  // no segment has this id, the list keeps its content.
  if (segmentId) {
    return segments.map((each) => (each.segmentId === segmentId ? { ...each, ...written } : each));
  }
  // If the anchor isn't found, the index is -1: `before` is undefined, the new segment has neither
  // start nor speaker, and `anchor + 1` inserts it at index 0.
  const anchor = segments.findIndex((each) => each.segmentId === afterSegmentId);
  const before = segments[anchor];
  // The new segment starts where the one before it ends: 4000 ms plus a duration of 1500 ms gives
  // 5500. A missing duration counts as 0.
  const startMs = before && before.startMs + (before.durationMs ?? 0n);
  const added = { ...written, segmentId: newId(), startMs, speaker: before?.speaker };
  return segments.toSpliced(anchor + 1, 0, create(TranscriptSegmentSchema, added));
}

/** Lets users read and edit the transcripts of moments. */
export const transcripts: Controller = (context) => {
  const { state, collections } = context;

  function get(call: ApiRequest) {
    const { page: pageRequest } = read(GetMomentTranscriptRequestSchema, call);
    const { uid, params } = asOwner(context, call);
    // The stored transcript is read only if `transcriptToRead` returns nothing. Both lookups use
    // the user id that `asOwner` returned, not the one in the call.
    const transcript =
      transcriptToRead(context, uid, params.id!) ?? collections.transcripts.get(uid, params.id!);
    const { page, pageInfo } = cursorPage(transcript.segments, pageRequest, 500);
    const message = { ...transcript, segments: page };
    return reply(GetMomentTranscriptResponseSchema, { transcript: message, pageInfo });
  }

  function edit(call: ApiRequest) {
    const { edits, expectedTranscriptRevision } = read(UpdateMomentTranscriptRequestSchema, call);
    const { uid, params } = call;
    const current = collections.transcripts.get(uid, params.id!);
    expectRevision(current, expectedTranscriptRevision, 'MOMENT_TRANSCRIPT_CONFLICT');
    const newId = () => `segment-${state.nextId('segment')}`;
    const before = current.segments;
    // Each edit works on the result of the previous one, so their order matters. Inserting X and
    // then Y after the same segment A gives A, Y, X. The list in `before` stays unchanged, because
    // `correctedLines` has to compare it with the result.
    const segments = edits.reduce((lines, each) => edited(lines, each, newId), before);
    // The transcript and the quotes taken from it change in one transaction, so that they don't
    // drift apart.
    state.transact(() => {
      changeTranscript(collections, uid, params.id!, { segments, userEdited: true });
      correctQuotes(state, uid, params.id!, correctedLines(before, segments));
    });
    const transcript = collections.transcripts.get(uid, params.id!);
    return reply(UpdateMomentTranscriptResponseSchema, { transcript });
  }

  return {
    calls: [
      ['GET', '/moments/{id}/transcript', 'user', get],
      ['PATCH', '/moments/{id}/transcript', 'editor', edit],
    ],
  };
};
