import { RecordingUploadStatus as Status } from '#schema/vorlane/recording/v1/upload_pb.ts';
import type { Copy } from '../copies/copy.ts';
import { asWhole } from '../copies/uploadStrategy.ts';
import { findRecordingUpload } from '../service/calls.ts';
import { abortUploadIfThere } from './discard.ts';
import type { RecordingWork } from './recordingWork.ts';
import { deliveredChanges } from './uploadState.ts';

/** Number of attempts to end the upload in pieces. Their delays add up to almost four minutes. */
const mostTries = 3;

/**
 * Ends the upload in pieces, so that the whole file can be uploaded instead. If the service already has all pieces, it
 * uses them.
 */
export async function endPieces(
  work: RecordingWork,
  { recordingUploadId, phase, retryRound }: Copy,
): Promise<void> {
  const upload = await work.after(findRecordingUpload(recordingUploadId, work.signal));
  if (upload?.status === Status.COMPLETED || upload?.status === Status.FINALIZING) {
    await work.update(deliveredChanges(upload));
    return;
  }
  if (upload?.status === Status.OPEN)
    await work.after(abortUploadIfThere(upload.recordingUploadId, work.signal)).catch((failure) => {
      // The service will delete the upload by itself.
      if (phase !== 'FAILED' || retryRound < mostTries) throw failure;
    });
  await work.update(asWhole);
}
