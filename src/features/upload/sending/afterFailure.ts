import { DatabaseInUseError } from '#base/database.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { errorStatus, isNetworkFailure } from '#transport/failures/errors.ts';
import { SilentDatabaseError } from '../copies/failures.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../copies/copy.ts';
import { nextRetry, nextTry, noRetry } from '../copies/retries.ts';
import { fitsOneUpload, goesInPieces } from '../copies/uploadStrategy.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { isRecordingUploadRetryable, mayPassLater } from '../service/retryable.ts';

/** This delay is long, because each attempt may upload the whole file several times. */
const firstPauseMs = 30_000;

/** Whether WebKit has lost its connection to the database. */
const isUnknown = (failure: unknown): boolean =>
  failure instanceof DOMException && failure.name === 'UnknownError';

/** Whether the failure comes from the disk or the database of this device. A whole file can still be uploaded then. */
const isOfDevice = (failure: unknown): boolean =>
  isDiskFull(failure) ||
  isUnknown(failure) ||
  failure instanceof SilentDatabaseError ||
  failure instanceof DatabaseInUseError;

/** Whether the pieces may be accepted in a later attempt. */
function maySendPiecesAgain(copy: Copy, failure: unknown): boolean {
  const isSignedOut = [401, 403].includes(errorStatus(failure) ?? 0);
  const isRefused = !isSignedOut && !isRecordingUploadRetryable(failure);
  if (hasWholeFile(copy)) return !(isRefused || isOfDevice(failure));
  // Without a whole file, only the pieces can be uploaded. During the recording, the service may still accept later
  // pieces.
  return isBeingCaptured(copy) || !isRefused;
}

/**
 * Returns the changes to a copy whose upload has failed. `error` stays undefined if the copy only waits for the
 * network.
 */
export function afterFailure(
  copy: Copy,
  failure: unknown,
  isOnline: boolean,
  isAnswered = !isNetworkFailure(failure),
): Partial<Copy> {
  const { phase } = copy;
  if (goesInPieces(copy) && maySendPiecesAgain(copy, failure)) {
    const keepsPhase = isBeingCaptured(copy) || phase === 'FINALIZING' || copy.asset;
    return {
      ...nextRetry(copy, failure, isAnswered),
      phase: keepsPhase ? phase : 'WAITING_FOR_NETWORK',
    };
  }
  const error = uploadFailureMessage(failure);
  // Go on with the whole file, even if the page that records is still creating it.
  if (goesInPieces(copy) && !copy.asset && fitsOneUpload(copy))
    return { phase: 'FAILED', ...noRetry, error: hasWholeFile(copy) ? undefined : error };
  const isWaiting = !isOnline || isNetworkFailure(failure) || isOfDevice(failure);
  return {
    phase: 'FAILED',
    ...nextTry(phase === 'FAILED' ? copy : { ...copy, retryRound: 0 }, firstPauseMs),
    ...(!isWaiting && !mayPassLater(failure) && { nextRetryAt: undefined }),
    error: isWaiting ? undefined : error,
  };
}
