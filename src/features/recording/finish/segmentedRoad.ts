/*
 * Finishes a recording whose pieces were sent while it was made: completeInPieces() assembles the
 * local file, keeps a copy of it, names the target moment, waits for the upload and only then
 * marks the recording as saved. Meanwhile one subscription, shared by the whole module, turns
 * uploaded bytes into the progress shown, until clearFinishProgress() ends it. A step that rejects
 * passes its failure to the caller, except the reading of the local file, which may come back with
 * nothing.
 */
import type { SegmentedRecordingFinish } from '#features/upload/pieces/capture/captureFinish.ts';
import { completeRecordingUploadRecovery } from '#features/upload/copies/complete.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { endLocalCommit } from '#features/recorder/localCommits.ts';
import { showFinishProgress, showFinishStage } from '#features/recorder/changes.ts';
import { keepCopyOf, markRecordingSaved, type RecordingFinish } from './recordingFinish.ts';
import { subscribeRecordingUploadProgress } from '#features/upload/pieces/sending/progress.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/**
 * Ends the subscription of the newest recording. A new one replaces it, so an earlier recording no
 * longer moves the progress.
 */
let unsubscribe: (() => void) | undefined;

/** Shows how far the newest recording is on its way. */
function watchFinishUploadProgress(localId: string, signal: AbortSignal): void {
  unsubscribe?.();
  unsubscribe = subscribeRecordingUploadProgress((progress) => {
    if (progress.localId !== localId) return;
    if (signal.aborted || !useRecorderStore.getState().finishStage) return unsubscribe?.();
    // 50 of 200 bytes give 0.25; a total of 0 gives 0 / 1 = 0 instead of NaN.
    showFinishProgress(progress.uploadedBytes / Math.max(1, progress.totalBytes));
  });
}

export function clearFinishProgress(): void {
  unsubscribe?.();
  unsubscribe = undefined;
  showFinishStage();
}

/** What the disk holds; nothing when it is incomplete, and then the memory may have it. */
const recordedFile = (pieces: SegmentedRecordingFinish): Promise<File | undefined> =>
  pieces.localRecording().catch(() => undefined);

/** How long each step took, for whoever wants to make them shorter. */
function stopwatch() {
  const timings: Record<string, number> = {};
  let since = performance.now();
  return {
    note(step: string): void {
      timings[step] = Math.round(performance.now() - since);
      since = performance.now();
    },
    report(recordedSeconds: number): void {
      const total = Object.values(timings).reduce((sum, spent) => sum + spent, 0);
      const details = { ...timings, recorded_seconds: recordedSeconds, total_ms: total };
      console.warn('[recording-finish]', details);
      reportClientErrorThrottled('recording-finish', 'segmented_finish_timing', details);
    },
  };
}

/** Completes what was sent in pieces while it was recorded. Fails when the whole file has to be sent instead. */
export async function completeInPieces(
  finish: RecordingFinish,
  pieces: SegmentedRecordingFinish,
): Promise<void> {
  const { take, handle, signal, commit, durationSec } = finish;
  const time = stopwatch();
  showFinishStage('assembling');
  // The stage has to be shown first: the listener unsubscribes at the first event of this
  // recording that finds none.
  watchFinishUploadProgress(pieces.localId, signal);
  const file = await recordedFile(pieces);
  time.note('assemble_local_file_ms');
  if (file?.size) await keepCopyOf(finish, file);
  time.note('persist_local_backup_ms');
  // Checked only after the copy is made, so an abort during the assembling doesn't prevent the
  // copy.
  signal.throwIfAborted();

  showFinishStage('finalizing');
  const momentId = handle.momentId();
  const realtimeFinalized = handle.finalized();
  await pieces.setTarget(
    momentId === undefined
      ? { fallback: take.identity, realtimeFinalized }
      : { momentId, realtimeFinalized },
  );
  time.note('prepare_attachment_ms');
  signal.throwIfAborted();

  showFinishStage('uploading');
  const savedMomentId = await pieces.complete(signal);
  time.note('upload_and_attach_ms');
  time.report(durationSec);
  signal.throwIfAborted();
  // A rejection or an abort above skips this, so the copy isn't given up before pieces.complete()
  // has returned a moment id.
  if (finish.copy) await completeRecordingUploadRecovery(finish.copy.recoveryId);
  endLocalCommit(commit);
  markRecordingSaved(savedMomentId, finish);
}
