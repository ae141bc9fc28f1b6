import { RecordingUploadStatus as Status } from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Recording } from '../record/recording.ts';
import { findRecordingUpload } from '../service/calls.ts';
import { abortUploadIfThere } from './discard.ts';
import type { RecordingWork } from './recordingWork.ts';
import { noRetry } from './retries.ts';
import { deliveredChanges } from './uploadState.ts';

/** What says of a recording that it is sent as one file from now on. */
export const asWhole = { directFallbackPending: true, phase: 'FAILED', ...noRetry } as const;

/** Ends the upload in pieces, so that the whole file can be sent instead. Unless the service has everything already. */
export async function endPieces(
  work: RecordingWork,
  { recordingUploadId }: Recording,
): Promise<void> {
  const upload = await work.after(findRecordingUpload(recordingUploadId, work.signal));
  if (upload?.status === Status.COMPLETED || upload?.status === Status.FINALIZING) {
    await work.update(deliveredChanges(upload));
    return;
  }
  if (upload?.status === Status.OPEN)
    await work.after(abortUploadIfThere(upload.recordingUploadId, work.signal));
  await work.update(asWhole);
}
