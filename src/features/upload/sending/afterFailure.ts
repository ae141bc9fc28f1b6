import { isDiskFull } from '#base/isDiskFull.ts';
import { DatabaseInUseError } from '#base/openUnblocked.ts';
import { errorStatus, isNetworkFailure } from '#transport/failures/errors.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../copies/copy.ts';
import { SilentDatabaseError } from '../copies/failures.ts';
import { countFailedRequest, countFailure, noFailures } from '../copies/retries.ts';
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
  const mayBeAccepted = isSignedOut || isRecordingUploadRetryable(failure);
  if (hasWholeFile(copy)) return mayBeAccepted && !isOfDevice(failure);
  // Without a whole file, only the pieces can be uploaded. During the recording, the service may still accept later
  // pieces.
  return mayBeAccepted || isBeingCaptured(copy);
}

type Consequence =
  | 'PIECES_AGAIN'
  /** The whole file is uploaded instead of the pieces, even if the page that records is still creating the file. */
  | 'WHOLE_FILE'
  /** The next attempt starts by itself, and the user doesn't need to know why the last one has failed. */
  | 'LATER'
  /** The next attempt starts by itself, and the user sees why the last one has failed. */
  | 'LATER_WITH_REASON'
  | 'ASKS_USER';

function consequenceOf(copy: Copy, failure: unknown, isOnline: boolean): Consequence {
  const isInPieces = goesInPieces(copy);
  if (isInPieces && maySendPiecesAgain(copy, failure)) return 'PIECES_AGAIN';
  if (isInPieces && !copy.asset && fitsOneUpload(copy)) return 'WHOLE_FILE';
  if (!isOnline || isNetworkFailure(failure) || isOfDevice(failure)) return 'LATER';
  return mayPassLater(failure) ? 'LATER_WITH_REASON' : 'ASKS_USER';
}

/** Returns the changes to a copy whose upload has failed. */
export function afterFailure(
  copy: Copy,
  failure: unknown,
  isOnline: boolean,
  isAnswered = !isNetworkFailure(failure),
): Partial<Copy> {
  const { phase } = copy;
  const error = uploadFailureMessage(failure);
  // Attempts to upload the pieces don't count for the whole file.
  const retries = phase === 'FAILED' ? copy : { ...copy, retryRound: 0 };
  const later = { phase: 'FAILED', ...countFailure(retries, firstPauseMs) } as const;
  switch (consequenceOf(copy, failure, isOnline)) {
    case 'PIECES_AGAIN': {
      const keepsPhase = isBeingCaptured(copy) || phase === 'FINALIZING' || copy.asset;
      return {
        ...countFailedRequest(copy, failure, isAnswered),
        phase: keepsPhase ? phase : 'WAITING_FOR_NETWORK',
      };
    }
    case 'WHOLE_FILE':
      return { phase: 'FAILED', ...noFailures, error: hasWholeFile(copy) ? undefined : error };
    case 'LATER':
      return { ...later, error: undefined };
    case 'LATER_WITH_REASON':
      return { ...later, error };
    case 'ASKS_USER':
      return { ...later, nextRetryAt: undefined, error };
  }
}
