/*
 * Asks the service how far an upload in pieces has come, then either records it as delivered or
 * gives it up in favour of the whole file.
 */
import { RecordingUploadStatus as Status } from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { SegmentedRecordingManifest } from '../pieces/device/records.ts';
import { abortUploadIfThere } from '../pieces/device/discard.ts';
import { deliveredChanges } from '../pieces/sending/uploadState.ts';
import type { RecordingWork } from '../pieces/work.ts';
import { findRecordingUpload } from '../recording/calls.ts';

/** Ends the upload in pieces, so that the whole file can be sent instead. Unless the service has everything already. */
export async function endPieces(
  work: RecordingWork,
  { recordingUploadId }: SegmentedRecordingManifest,
): Promise<void> {
  const upload = await work.after(findRecordingUpload(recordingUploadId, work.signal));
  if (upload?.status === Status.COMPLETED || upload?.status === Status.FINALIZING) {
    await work.update({ ...deliveredChanges(upload), attachmentTargetConfirmed: true });
    return;
  }
  // Only an open upload is aborted; one that is not found goes straight to the update below.
  if (upload?.status === Status.OPEN)
    await work.after(abortUploadIfThere(upload.recordingUploadId, work.signal));
  // With this mark nextStep turns to the copy, if there is one. A rejected abort keeps this line
  // from running.
  await work.update({ directFallbackPending: true, phase: 'FAILED' });
}
