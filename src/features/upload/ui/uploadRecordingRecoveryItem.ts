import { completeRecordingLocalRecoveryGuard } from '#features/recorder/localCommits.ts';
import { t } from '#i18n/texts.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import {
  confirmNewMomentRecordingRecovery,
  markRecordingUploadRecoveryActionRequired,
  markRecordingUploadRecoveryCloudProcessing,
} from '../copies/marks.ts';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { retryRecordingUploadRecovery } from '../copies/send.ts';
import { loadRecordingUploadRecoverySource } from '../copies/source.ts';
import { prepareSegmentedRecordingDirectFallback } from '../pieces/sending/directFallback.ts';
import { resumeRecordingMultipartFromBackup } from '../pieces/sending/resume.ts';

/** "finalizing" and "resuming": it goes on by itself. "skipped": there was nothing to send. */
export type RecoveryUploadResult = 'uploaded' | 'finalizing' | 'resuming' | 'skipped';

function completed(recoveryId: string): 'uploaded' {
  completeRecordingLocalRecoveryGuard(recoveryId);
  return 'uploaded';
}

async function sendInParts(recoveryId: string): Promise<RecoveryUploadResult> {
  const state = await resumeRecordingMultipartFromBackup(recoveryId);
  if (state === 'COMPLETED') return completed(recoveryId);
  return state === 'FINALIZING' ? 'finalizing' : 'resuming';
}

/** What the pieces that were already sent make of the copy; nothing when the whole of it is to be sent now. */
async function settlePieces(
  { recoveryId, sizeBytes, state: before }: RecordingUploadRecoveryItem,
  localId: string,
): Promise<RecoveryUploadResult | undefined> {
  const state = await prepareSegmentedRecordingDirectFallback(localId, undefined, sizeBytes);
  if (state === 'COMPLETED') return completed(recoveryId);
  if (state === 'FINALIZING') {
    await markRecordingUploadRecoveryCloudProcessing(recoveryId);
    return 'finalizing';
  }
  if (before !== 'CLOUD_PROCESSING') return undefined;
  await markRecordingUploadRecoveryActionRequired(recoveryId);
  return 'skipped';
}

/** The user wants a copy in the cloud, or to know how far it is. */
export async function uploadRecordingRecoveryItem(
  item: RecordingUploadRecoveryItem,
): Promise<RecoveryUploadResult> {
  const { recoveryId, segmentedLocalId } = item;
  const source = await loadRecordingUploadRecoverySource(recoveryId);
  // The user has agreed to something else than there is now.
  if (source?.partial && !item.partial) return 'skipped';
  const needsConsent = source?.requiresNewMomentConfirmation ?? item.requiresNewMomentConfirmation;
  if (needsConsent && !(await confirmNewMomentRecordingRecovery(recoveryId))) return 'skipped';

  if (item.sizeBytes > MAX_DIRECT_UPLOAD_BYTES || item.state === 'MULTIPART_UPLOADING')
    return sendInParts(recoveryId);
  const settled =
    segmentedLocalId && !item.partial ? await settlePieces(item, segmentedLocalId) : undefined;
  if (settled) return settled;
  if (!(await retryRecordingUploadRecovery(recoveryId)))
    throw new Error(t('recordingRecovery.unavailable'));
  return completed(recoveryId);
}
