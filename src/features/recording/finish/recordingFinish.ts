import type { RealtimeFinishHandle } from '#features/realtime/session/finishHandle.ts';
import type { SegmentedRecordingFinish } from '#features/upload/capture/captureFinish.ts';
import {
  endLocalCommit,
  linkLocalCommitToRecovery,
  type LocalCommit,
} from '#features/recorderState/localCommits.ts';
import { recordingDurationSeconds } from '#features/microphone/audio/duration.ts';
import { keepFile, type KeptFile } from '#features/upload/copies/keepFile.ts';
import { probeMediaDuration } from '../lifecycle/mediaDuration.ts';
import type { PreparedTake } from '../take/take.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
// A recording may end without a network, which could not bring this any more.
import '#features/moments/processing/watchRecordedMoment.ts';
import { attachConferenceMoment } from '#features/recorderState/conference/attachMoment.ts';
import { showSavedMoment } from '#features/recorderState/changes.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';

/** One stopped recording on its way into a moment. Several may be under way, each with what is its own. */
export interface RecordingFinish {
  readonly take: PreparedTake;
  /** Knows the last words and the moment of the live session. */
  readonly handle: RealtimeFinishHandle;
  /** Aborted when the user is gone. */
  readonly signal: AbortSignal;
  /** As the clock has counted. */
  readonly durationSec: number;
  readonly commit: LocalCommit;
  /** The session whose audience follows it. */
  readonly audience?: ConferenceRecordingTarget;
  /** The copy that was sent in pieces while it was recorded. */
  readonly pieces?: SegmentedRecordingFinish;
  /** The whole file, as this device keeps it until a moment holds it. */
  copy?: KeptFile;
}

/** Keeps a copy of the whole file on this device. Only then may the memory let go of it. */
export async function keepCopyOf(finish: RecordingFinish, file: File): Promise<void> {
  const { take, handle, signal, commit, pieces, durationSec } = finish;
  const probed = await probeMediaDuration(file).catch(() => undefined);
  const about = {
    momentId: handle.momentId(),
    file,
    durationSec: recordingDurationSeconds(probed, undefined, durationSec),
    fallbackMoment: take.identity,
    realtimeFinalized: handle.finalized(),
    // Nobody says more once its user has gone.
    isUnderWay: !signal.aborted,
  };
  finish.copy = await (pieces
    ? pieces.keepFile(about)
    : keepFile({ ...about, ownerId: take.request.ownerId! }));
  const { localId, durable } = finish.copy;
  if (!durable) return linkLocalCommitToRecovery(localId, commit);
  take.copies.memory.release();
  endLocalCommit(commit);
}

/** Follows what the service makes of a recording. */
export const watchSavedMoment = singleFlight(
  (momentId: number, preview: string) =>
    useMomentStore.getState().watchRecordedMoment(momentId, preview),
  String,
);

/** The recording has its moment, though its sound may still be on its way there. */
export function markRecordingSaved(
  momentId: number,
  { take, handle, audience }: RecordingFinish,
): void {
  void attachConferenceMoment(momentId, audience);
  showSavedMoment(momentId, take.identity.idempotencyKey);
  void watchSavedMoment(momentId, handle.transcriptPreview());
}
