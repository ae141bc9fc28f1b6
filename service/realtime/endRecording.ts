import {
  RealtimeFinalizationSchema,
  RealtimeFinalizationState,
} from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { GetRealtimeRecordingResponse } from '#schema/vorlane/recording/v1/service_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { changeMoment } from '../moments/changeMoment.ts';
import { linesIn } from '../summary/runEvents.ts';
import { saveTranscript } from '../summary/saveTranscript.ts';

/** Stores the transcript of a recording that has ended, and has it summarized. */
export function endRecording(
  { collections, runEvents, processor }: ServiceContext,
  uid: number,
  { snapshot, momentId: id, runId }: GetRealtimeRecordingResponse,
) {
  const { state, watermarks } = snapshot!;
  const { durableAudio, fullRecordingRecoveryRequired } = watermarks!;
  const { mediaEndMs } = snapshot!.captureBoundary ?? durableAudio!;
  // Delete a cancelled recording only if it has no sound.
  if (state === RecordingState.CANCELLED && mediaEndMs === 0n) {
    collections.moments.delete(uid, id!);
    runEvents.add(uid, runId, { case: 'sessionCancelled', value: {} });
    const run = { ...collections.runs.get(uid, runId), status: RunStatus.CANCELLED };
    return collections.runs.put(uid, runId, { ...run, realtimeFinalization: undefined });
  }
  const { moment, sources } = collections.moments.get(uid, id!);
  changeMoment(collections, uid, id!, {
    // The uploaded recording may have arrived already, and be longer than the live audio.
    durationSec: Math.max(moment!.durationSec, Math.ceil(Number(mediaEndMs) / 1000)),
    realtimeFinalizationAccepted: true,
  });
  // If live audio is missing, the lines of the live transcription are only used until the recording is uploaded.
  const segments = linesIn(runEvents.of(runId).events);
  const isThere = sources.some(({ type }) => type === SourceType.AUDIO);
  const isWrittenDown = !fullRecordingRecoveryRequired || (segments.length > 0 && !isThere);
  if (isWrittenDown) {
    saveTranscript(collections, uid, id!, segments);
    changeMoment(collections, uid, id!, { transcriptRevision: 1n });
  }
  if (isWrittenDown || isThere) processor.begin(uid, id!);
  runEvents.add(uid, runId, { case: 'sessionCompleted', value: {} });
  const realtimeFinalization = create(RealtimeFinalizationSchema, {
    state: RealtimeFinalizationState.ACCEPTED,
  });
  return collections.runs.put(uid, runId, {
    ...collections.runs.get(uid, runId),
    realtimeFinalization,
  });
}
