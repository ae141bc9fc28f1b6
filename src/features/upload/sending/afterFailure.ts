import { DatabaseInUseError } from '#base/database.ts';
import { isDiskFull } from '#base/isDiskFull.ts';
import { errorStatus, isNetworkFailure } from '#transport/failures/errors.ts';
import { SilentDatabaseError } from '../copies/failures.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../copies/copy.ts';
import { nextRetry, nextTry, noRetry } from '../copies/retries.ts';
import { fitsOneUpload, goesInPieces } from '../copies/uploadStrategy.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { isRecordingUploadRetryable, mayPassLater } from '../service/retryable.ts';

/** Each try may send the whole file several times. */
const firstPauseMs = 30_000;

/** WebKit says so when its databases have broken off. */
const isUnknown = (failure: unknown): boolean =>
  failure instanceof DOMException && failure.name === 'UnknownError';

/** Whether the device keeps the sound to itself, or takes no notes of it. A whole file can do without them. */
const isOfDevice = (failure: unknown): boolean =>
  isDiskFull(failure) ||
  isUnknown(failure) ||
  failure instanceof SilentDatabaseError ||
  failure instanceof DatabaseInUseError;

/** Whether the pieces may do better a little later. */
function maySendPiecesAgain(copy: Copy, failure: unknown): boolean {
  const isSignedOut = [401, 403].includes(errorStatus(failure) ?? 0);
  const isRefused = !isSignedOut && !isRecordingUploadRetryable(failure);
  if (hasWholeFile(copy)) return !(isRefused || isOfDevice(failure));
  // Nothing else can go. While more is recorded, the service may still take that.
  return isBeingCaptured(copy) || !isRefused;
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
    ...nextTry(phase === 'FAILED' ? copy : { ...copy, retryRound: 0 }, firstPauseMs),
    ...(!isWaiting && !mayPassLater(failure) && { nextRetryAt: undefined }),
    error: isWaiting ? undefined : error,
  };
}
