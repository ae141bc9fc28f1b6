/*
 * Stores all the records that a recording needs before its first sound arrives. The moment comes
 * first, the ids of the run and its document are derived from the moment's id, and the recording
 * finally ties moment and run to the session. Run and speaker map are stored under the run's id,
 * the recording under the session's id.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { RealtimeFinalizationState, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import { create } from '#schema/runtime.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { GetRealtimeRecordingResponseSchema } from '#schema/vorlane/recording/v1/service_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import { noteTimeZone } from '../core/timeZones.ts';
import { changeMoment } from '../moments/changeMoment.ts';
import { createMoment } from '../moments/createMoment.ts';
import { sampleSpeakers } from '../sample/speech.ts';
import type { Store } from '../store.ts';
import { firstSnapshot } from './recordingState.ts';

/** Creates a recording with its moment, and with the run that will summarize it. */
export function beginRecording(store: Store, uid: number, start: RealtimeTranscribeClientMessage) {
  const { sessionId, title, managedMomentIdempotencyKey, managedMomentOccurredAt } = start;
  const { collections, state } = store;
  noteTimeZone(state, uid, start.managedMomentTimeZone);
  const fields = {
    title,
    type: MomentType.CONVERSATION,
    status: MomentStatus.PENDING,
    occurredAt: managedMomentOccurredAt,
  };
  const moment = createMoment(store, uid, fields, [], managedMomentIdempotencyKey);
  const runId = runIdOf(moment.id);
  const startedAt = timestampNow();
  // Without summary options, `configName` is 'STANDARD': the level is a number, and indexing the
  // enum with it gives its name.
  const run = create(RunSchema, {
    runId,
    sessionId,
    documentId: documentIdOf(moment.id),
    status: RunStatus.RUNNING,
    configName: DetailLevel[start.summary?.options?.detailLevel ?? DetailLevel.STANDARD],
    realtimeFinalization: { state: RealtimeFinalizationState.RECEIVING },
    speakerMapRevision: 1n,
    startedAt,
    createdAt: startedAt,
  });
  collections.runs.put(uid, runId, run);
  // The revision equals `speakerMapRevision` of the run above, so the two have to be changed
  // together.
  const map = create(RunSpeakerMapSchema, { revision: 1n, speakers: sampleSpeakers });
  collections.speakerMaps.put(uid, runId, map);
  // The link from the moment to its run has to wait until here, because the run's id can't be
  // derived before the moment exists.
  changeMoment(collections, uid, moment.id, { summaryRunId: runId });
  // The start message must contain a recording context. The assertion only satisfies the type
  // checker.
  const snapshot = firstSnapshot(start.recordingContext!, start.silencePolicy);
  const recording = { snapshot, momentId: moment.id, runId };
  collections.recordings.put(uid, sessionId, create(GetRealtimeRecordingResponseSchema, recording));
}
