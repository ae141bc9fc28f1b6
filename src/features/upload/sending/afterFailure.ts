import { backoffDelay } from '#base/backoffDelay.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { thrownMessage } from '#base/thrownMessage.ts';
import { errorStatus, isNetworkFailure } from '#transport/failures/errors.ts';
import type { RecordingUploadRecoveryRecord } from '../record/copy.ts';
import { isBeingCaptured, type SegmentedRecordingManifest } from '../record/pieces.ts';
import { nextRetry } from '../record/retries.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { isRecordingUploadRetryable, mayPassLater } from '../service/retryable.ts';

/** What to note of pieces that could not be sent. */
export function piecesAfterFailure(
  pieces: SegmentedRecordingManifest,
  failure: unknown,
): Partial<SegmentedRecordingManifest> {
  const isSignedOut = [401, 403].includes(errorStatus(failure) ?? 0);
  const isRefused = !isSignedOut && !isRecordingUploadRetryable(failure);
  // A disk that takes no notes of pieces can do without them if the recording goes as one file.
  if ((isRefused || isDiskFull(failure)) && !isBeingCaptured(pieces))
    return { phase: 'FAILED', error: thrownMessage(failure) };
  const keepsPhase = isBeingCaptured(pieces) || pieces.phase === 'FINALIZING';
  return {
    ...nextRetry(pieces, failure),
    phase: keepsPhase ? pieces.phase : 'WAITING_FOR_NETWORK',
  };
}

/** In milliseconds. Each try may send the whole file several times. */
const firstPause = 30_000;
const longestPause = 300_000;

/**
 * What to note of a copy that could not be sent. It goes on by itself, ever later, where that may help, and says why it
 * waits unless it is for the network.
 */
export function copyAfterFailure(
  { tries }: RecordingUploadRecoveryRecord,
  failure: unknown,
  isOnline: boolean,
): Partial<RecordingUploadRecoveryRecord> {
  const isWaiting = !isOnline || isNetworkFailure(failure) || isDiskFull(failure);
  const goesOn = isWaiting || mayPassLater(failure);
  return {
    state: isWaiting ? 'WAITING_FOR_NETWORK' : 'ACTION_REQUIRED',
    lastError: isWaiting ? undefined : uploadFailureMessage(failure),
    tries: tries + 1,
    nextTryAt: goesOn ? Date.now() + backoffDelay(tries, firstPause, longestPause) : undefined,
  };
}
