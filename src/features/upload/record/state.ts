import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import type { RecordingState } from './notices.ts';
import { hasWholeFile, needsConsent, type Recording } from './recording.ts';

/** After so many failures in a row something else is tried, and the user learns why it takes so long. */
export const largestRetryRound = 8;

export const fitsOneUpload = ({ localBackupSizeBytes = 0 }: Recording): boolean =>
  localBackupSizeBytes <= MAX_DIRECT_UPLOAD_BYTES;

/** Whether the whole file may still do where the pieces did not. */
export const isWholeUntried = (recording: Recording): boolean =>
  hasWholeFile(recording) &&
  fitsOneUpload(recording) &&
  !recording.directFallbackPending &&
  !recording.asset;

/** Whether the upload in pieces may still bring it there. */
export function goesInPieces(recording: Recording): boolean {
  const { phase, retryRound, directFallbackPending } = recording;
  if (phase === 'FAILED' || directFallbackPending) return false;
  return retryRound < largestRetryRound || !isWholeUntried(recording);
}

/** Whether the service will not take it before its user has done something. */
export const isRefused = (recording: Recording): boolean =>
  recording.phase === 'FAILED' &&
  recording.error !== undefined &&
  recording.nextRetryAt === undefined &&
  !isWholeUntried(recording);

/** What to note before another try of a recording that has no whole file: whatever was said of its pieces, nothing else can go. */
export const inPiecesAgain = (recording: Recording): Partial<Recording> | undefined =>
  recording.phase === 'FAILED' && !hasWholeFile(recording)
    ? { phase: 'SEALED', directFallbackPending: false }
    : undefined;

/** What the user sees of a recording that waits. */
export function stateOf(recording: Recording): RecordingState {
  const { phase, error, retryRound, multipartSource } = recording;
  if (needsConsent(recording)) return 'ACTION_REQUIRED';
  if (phase === 'FINALIZING') return 'CLOUD_PROCESSING';
  const isInPieces = goesInPieces(recording);
  // A short while is nothing to tell of.
  const isTold = isInPieces ? retryRound >= largestRetryRound : !isWholeUntried(recording);
  if (error !== undefined && isTold) return 'ACTION_REQUIRED';
  return isInPieces && multipartSource && error === undefined
    ? 'MULTIPART_UPLOADING'
    : 'WAITING_FOR_NETWORK';
}
