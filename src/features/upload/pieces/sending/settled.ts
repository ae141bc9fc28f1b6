/*
 * Finishes with an upload that the service may already have in full, before the fallback or the
 * resume decides to abort or replan it. A completed upload is noted in the manifest and attached
 * to its moment, one that is being put together gets a timer for the next look. For the other
 * known states nothing is changed, and undefined hands the decision back to the caller.
 */
import {
  type RecordingUpload,
  RecordingUploadStatus as Status,
} from '#schema/vorlane/recording/v1/upload_pb.ts';
import { t } from '#i18n/texts.ts';
import { markRecordingUploadRecoveryCloudProcessing } from '../../copies/marks.ts';
import { attachUploadedRecording } from './attach.ts';
import type { SegmentedRecordingManifest } from '../device/records.ts';
import { scheduleSegmentedSync } from './schedule.ts';
import { completedChanges, finalizingChanges } from './sync.ts';
import type { RecordingWork } from '../work.ts';

/** Brings a recording that has been uploaded already into its moment. */
export async function attachOrFail(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
): Promise<'COMPLETED'> {
  const momentId = await attachUploadedRecording(work, manifest);
  // The callers have all set attachmentTargetConfirmed before, so a missing moment is a failure
  // here and not a reason to wait.
  if (momentId === undefined) throw new Error(t('recordingRecovery.attachmentUnavailable'));
  return 'COMPLETED';
}

/** What there is left to do for an upload that needs nothing more from this device; nothing for one that does. */
export async function settleUpload(
  work: RecordingWork,
  upload: RecordingUpload,
): Promise<'COMPLETED' | 'FINALIZING' | undefined> {
  switch (upload.status) {
    case Status.COMPLETED: {
      // completedChanges throws when the upload has no asset, so in that case nothing is written.
      const completed = { ...completedChanges(upload), attachmentTargetConfirmed: true };
      return attachOrFail(work, await work.update(completed));
    }
    case Status.FINALIZING: {
      const manifest = await work.update(finalizingChanges(upload));
      const { localBackupRecoveryId } = manifest;
      if (localBackupRecoveryId)
        await markRecordingUploadRecoveryCloudProcessing(localBackupRecoveryId);
      // Without a delay, a timer that is already set stays; otherwise the nextRetryAt just written
      // decides.
      scheduleSegmentedSync(manifest);
      return 'FINALIZING';
    }
    case Status.OPEN:
    case Status.FAILED:
    case Status.ABORTED:
    case Status.EXPIRED:
      return undefined;
    default:
      // UNSPECIFIED ends here too, whereas advance treats it as finalizing. Returning undefined
      // would let the callers drop an upload whose state is unknown.
      throw new Error('Recording upload status is invalid');
  }
}
