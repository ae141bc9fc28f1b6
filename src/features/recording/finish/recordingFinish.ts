import { singleFlight } from '#base/singleFlight.ts';
import { recordingDurationSeconds } from '#features/microphone/audio/duration.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import type { RealtimeFinishHandle } from '#features/realtime/session/finishHandle.ts';
import { showSavedMoment } from '#features/recorderState/changes.ts';
import { attachConferenceMoment } from '#features/recorderState/conference/attachMoment.ts';
import {
  endLocalCommit,
  linkLocalCommitToRecovery,
  type LocalCommit,
} from '#features/recorderState/localCommits.ts';
import type { SegmentedRecordingFinish } from '#features/upload/capture/captureFinish.ts';
import { keepFile, type KeptFile } from '#features/upload/copies/keepFile.ts';
// Load this module in advance, because the recording may end without a network.
import '#features/moments/processing/watchRecordedMoment.ts';
import { probeMediaDuration } from '../lifecycle/mediaDuration.ts';
import type { PreparedTake } from '../take/take.ts';

/**
 * A stopped recording that is being saved as a moment. Several recordings may be saved at the same time, each with its
 * own object.
 */
export interface RecordingFinish {
  readonly take: PreparedTake;
  /** The live transcription session, with its transcript and the moment that the service has created for it. */
  readonly transcription: RealtimeFinishHandle;
  /** Aborted when the user signs out. */
  readonly signal: AbortSignal;
  /** The duration as counted by the take's clock. */
  readonly durationSec: number;
  /** Until this ends, the browser asks before it closes the page, because the sound isn't stored on this device yet. */
  readonly commit: LocalCommit;
  /** The copy that is uploaded in pieces during the recording. */
  readonly pieces?: SegmentedRecordingFinish;
  /** The whole file, which this device keeps until the service has it. */
  keptFile?: KeptFile;
}

/** Stores the whole file on this device, and then releases the copy in memory. */
export async function keepCopyOf(finish: RecordingFinish, file: File): Promise<void> {
  const { take, transcription, signal, commit, pieces, durationSec } = finish;
  const probed = await probeMediaDuration(file).catch(() => undefined);
  const fields = {
    momentId: transcription.momentId(),
    file,
    durationSec: recordingDurationSeconds(probed, undefined, durationSec),
    fallbackMoment: take.identity,
    realtimeFinalized: transcription.finalized(),
    // After a sign-out, this page no longer calls `setTarget`, so the upload must not wait for that.
    waitsForTarget: !signal.aborted,
  };
  finish.keptFile = await (pieces
    ? pieces.keepFile(fields)
    : keepFile({ ...fields, ownerId: take.request.ownerId! }));
  const { localId, durable } = finish.keptFile;
  if (!durable) return linkLocalCommitToRecovery(localId, commit);
  take.copies.memory.release();
  endLocalCommit(commit);
}

/** Follows the service while it transcribes and summarises a recording. */
export const watchSavedMoment = singleFlight(
  (momentId: number, preview: string) =>
    useMomentStore.getState().watchRecordedMoment(momentId, preview),
  String,
);

/** Shows that a recording has its moment. The sound may still be uploading. */
export function markRecordingSaved(
  momentId: number,
  { take, transcription }: RecordingFinish,
): void {
  void attachConferenceMoment(momentId, take.request.conferenceTarget);
  showSavedMoment(momentId, take.identity.idempotencyKey);
  void watchSavedMoment(momentId, transcription.transcriptPreview());
}
