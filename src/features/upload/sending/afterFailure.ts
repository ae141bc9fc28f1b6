import { DatabaseInUseError } from '#base/database.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { errorStatus, isNetworkFailure } from '#transport/failures/errors.ts';
import { SilentDatabaseError } from '../record/failures.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../record/copy.ts';
import { nextRetry, nextTry, noRetry } from '../record/retries.ts';
import { fitsOneUpload, goesInPieces } from '../record/road.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { isRecordingUploadRetryable, mayPassLater } from '../service/retryable.ts';

/** In milliseconds. Each try may send the whole file several times. */
const firstPause = 30_000;

/** Whether the device keeps the pieces to itself, or takes no notes of them. It can do without them. */
const isOfDevice = (failure: unknown): boolean =>
  isDiskFull(failure) ||
  failure instanceof SilentDatabaseError ||
  failure instanceof DatabaseInUseError;

/** Whether the pieces may do better a little later. */
function maySendPiecesAgain(copy: Copy, failure: unknown): boolean {
  const isSignedOut = [401, 403].includes(errorStatus(failure) ?? 0);
  const isRefused = !isSignedOut && !isRecordingUploadRetryable(failure);
  // The whole file is there only when nothing more is recorded, whatever could be noted of that.
  const goesOn = isBeingCaptured(copy) && !hasWholeFile(copy);
  return goesOn || !(isRefused || isOfDevice(failure));
}

/**
 * What to note of a recording that could not be sent. It goes on by itself, ever later, where that may help, and says why
 * it waits unless it is for the network.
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
  // Its page may still be putting the whole file together.
  if (goesInPieces(copy) && !copy.asset && fitsOneUpload(copy))
    return { phase: 'FAILED', ...noRetry, error: hasWholeFile(copy) ? undefined : error };
  const isWaiting = !isOnline || isNetworkFailure(failure) || isOfDevice(failure);
  return {
    phase: 'FAILED',
    ...nextTry(phase === 'FAILED' ? copy : { ...copy, retryRound: 0 }, firstPause),
    ...(!isWaiting && !mayPassLater(failure) && { nextRetryAt: undefined }),
    error: isWaiting ? undefined : error,
  };
}
