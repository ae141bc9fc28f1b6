import { t } from '#i18n/texts.ts';
import type { RecordingState, RecordingUploadRecoveryItem } from './notices.ts';
import { openQuestion } from './consent.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from './copy.ts';
import { goesInPieces, isWholeUntried } from './uploadStrategy.ts';

/** Returns the state that the user sees for a waiting recording. */
export function stateOf(copy: Copy): RecordingState {
  const { phase, error, retryRound, multipartSource } = copy;
  if (openQuestion(copy)) return 'ACTION_REQUIRED';
  if (phase === 'FINALIZING') return 'CLOUD_PROCESSING';
  if (goesInPieces(copy))
    return multipartSource && retryRound === 0 ? 'MULTIPART_UPLOADING' : 'WAITING_FOR_NETWORK';
  return error === undefined || isWholeUntried(copy) ? 'WAITING_FOR_NETWORK' : 'ACTION_REQUIRED';
}

/** Shorter delays aren't shown to the user. */
const shortWaitMs = 60_000;

/** Returns when to show the user that the upload is delayed. `Infinity` if there is nothing to show. */
export const showDelayAt = (copy: Copy): number =>
  stateOf(copy) === 'WAITING_FOR_NETWORK' &&
  copy.waitingSince !== undefined &&
  !isBeingCaptured(copy)
    ? // If the device's clock was set back, `waitingSince` is in the future.
      Math.min(copy.waitingSince, Date.now()) + shortWaitMs
    : Infinity;

/** Returns why the recording is still on this device, or undefined if the user doesn't need to know. */
export function reasonToWait(copy: Copy): string | undefined {
  if (stateOf(copy) === 'ACTION_REQUIRED') return copy.error;
  return showDelayAt(copy) <= Date.now() ? (copy.error ?? t('common.networkError')) : undefined;
}

interface RunningUpload {
  isSendingFile?: boolean;
  /** From 0 to 1. */
  progress?: number;
}

const isUploading = ({ isSendingFile, progress }: RunningUpload): boolean =>
  isSendingFile === true || progress !== undefined;

/** Whether the upload queue shows the copy. Hides running recordings, and uploads in pieces that have no problem. */
export const isShown = (copy: Copy, upload: RunningUpload): boolean =>
  (hasWholeFile(copy) || stateOf(copy) === 'ACTION_REQUIRED' || reasonToWait(copy) !== undefined) &&
  (copy.attachmentTargetConfirmed || isUploading(upload));

/** Returns what the upload queue shows of a copy. */
export function itemOf(copy: Copy, upload: RunningUpload): RecordingUploadRecoveryItem {
  const { localBackupDurable } = copy;
  const state = stateOf(copy);
  return {
    id: copy.localId,
    durable: localBackupDurable || !hasWholeFile(copy),
    partial: openQuestion(copy) === 'partial',
    filename: copy.filename,
    sizeBytes: copy.localBackupSizeBytes ?? 0,
    createdAt: copy.createdAt,
    lastError: reasonToWait(copy),
    requiresNewMomentConfirmation: openQuestion(copy) !== undefined,
    // Some uploads report no progress until they end, so 0 counts as unknown.
    progress: upload.progress || undefined,
    state,
    uploading: state !== 'CLOUD_PROCESSING' && isUploading(upload),
  };
}
