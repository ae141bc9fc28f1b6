import { RecordingUploadStatus as Status } from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { SegmentedRecordingManifest } from '../record/pieces.ts';
import { abortUploadIfThere } from './discard.ts';
import { deliveredChanges } from './uploadState.ts';
import type { RecordingWork } from './recordingWork.ts';
import { findRecordingUpload } from '../service/calls.ts';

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
  if (upload?.status === Status.OPEN)
    await work.after(abortUploadIfThere(upload.recordingUploadId, work.signal));
  await work.update({ directFallbackPending: true, phase: 'FAILED' });
}
