import { t } from '#i18n/texts.ts';
import { needsConsent } from './consent.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from './copy.ts';
import { hasProblem, type RecordingUploadRecoveryItem, type UploadStatus } from './notices.ts';
import { goesInPieces, isWholeUntried } from './uploadStrategy.ts';

/** Shorter delays aren't shown to the user. */
const shortDelayMs = 60_000;

/** Returns when to show the user that the upload is delayed. `Infinity` without a failure, or during the recording. */
export const showDelayAt = (copy: Copy): number =>
  copy.waitingSince === undefined || isBeingCaptured(copy)
    ? Infinity
    : // If the device's clock was set back, `waitingSince` is in the future.
      Math.min(copy.waitingSince, Date.now()) + shortDelayMs;

/** Returns what the user sees of the upload of a recording. */
export function uploadStatusOf(copy: Copy): UploadStatus {
  const { phase, multipartSource, retryRound, error } = copy;
  if (needsConsent(copy)) return 'question';
  if (phase === 'FINALIZING') return 'processing';
  const isInPieces = goesInPieces(copy);
  // `multipartSource` is set if the parts are cut from the whole file.
  if (isInPieces && multipartSource && retryRound === 0) return 'inParts';
  if (!isInPieces && error !== undefined && !isWholeUntried(copy)) return 'failed';
  return showDelayAt(copy) <= Date.now() ? 'delayed' : 'waiting';
}

/**
 * Returns what the upload queue shows of a copy. Undefined for running recordings, and for uploads in pieces that have
 * no problem.
 */
export function itemOf(
  copy: Copy,
  {
    isSendingFile = false,
    isRetried = false,
    progress,
  }: { isSendingFile?: boolean; isRetried?: boolean; progress?: number },
): RecordingUploadRecoveryItem | undefined {
  const storedStatus = uploadStatusOf(copy);
  // A retry has already deleted the stored error. The user sees the recording until the retry has ended.
  const status = isRetried && storedStatus === 'waiting' ? 'failed' : storedStatus;
  const isUploading = isRetried || isSendingFile || progress !== undefined;
  if (!hasProblem(status) && !hasWholeFile(copy)) return undefined;
  if (!copy.attachmentTargetConfirmed && !isUploading) return undefined;
  const networkError = status === 'delayed' ? t('common.networkError') : undefined;
  return {
    id: copy.localId,
    durable: copy.localBackupDurable || !hasWholeFile(copy),
    filename: copy.filename,
    sizeBytes: copy.localBackupSizeBytes ?? 0,
    createdAt: copy.createdAt,
    lastError: hasProblem(status) ? (copy.error ?? networkError) : undefined,
    requiresNewMomentConfirmation: needsConsent(copy),
    // Some uploads report no progress until they end, so 0 counts as unknown.
    progress: progress || undefined,
    status,
    uploading: status !== 'processing' && isUploading,
  };
}
