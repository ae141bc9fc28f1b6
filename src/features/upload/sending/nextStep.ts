import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import {
  needsNewMomentConfirmation,
  orphanedRecordingPrefix,
  type RecordingUploadRecoveryRecord,
} from '../record/copy.ts';
import { isBeingCaptured, type SegmentedRecordingManifest } from '../record/pieces.ts';
import { largestRetryRound } from '../record/retries.ts';

type Pieces = SegmentedRecordingManifest;
type Copy = RecordingUploadRecoveryRecord;

/** What this device holds of a recording that is in no moment yet: the pieces in which it is sent, a copy of all, or both. */
export interface UnsentRecording {
  pieces?: Pieces;
  copy?: Copy;
  /** The moment that this page has brought it into, though the disk may have taken no note of that. */
  savedIn?: number;
}

export type NextStep =
  /** Its user has thrown it away. */
  | 'DISCARD'
  /** It has arrived, and only has to leave this device. */
  | 'FORGET'
  | 'SEND_PIECES'
  /** The service takes no pieces of it, or no longer knows them: it is to take the whole. */
  | 'END_PIECES'
  /** It has grown since it was sent. */
  | 'SEND_LONGER'
  | 'SEND_WHOLE'
  /** It is too long to be sent whole. */
  | 'CUT';

export type Rest =
  /** It is no longer on this device. */
  | 'GONE'
  /** It goes on by itself. */
  | 'LATER'
  /** Its moment is gone, or the service has refused it. */
  | 'ASKS_USER';

/** Whether only the user can say that this becomes a moment of its own. */
const needsConsent = ({ pieces, copy }: UnsentRecording): boolean =>
  copy
    ? needsNewMomentConfirmation(copy)
    : pieces?.target?.fallback?.idempotencyKey.startsWith(orphanedRecordingPrefix) === true;

const fitsOneUpload = ({ file }: Copy): boolean => file.size <= MAX_DIRECT_UPLOAD_BYTES;

/** Whether the upload in pieces may still bring it there. */
function goesInPieces({ pieces, copy }: UnsentRecording): boolean {
  if (!pieces || pieces.phase === 'FAILED' || pieces.directFallbackPending) return false;
  const isHopeless = pieces.retryRound >= largestRetryRound && !pieces.asset;
  return !isHopeless || !copy || !fitsOneUpload(copy);
}

function isOutgrown({ pieces, copy }: UnsentRecording): boolean {
  if (!pieces?.asset || !copy || copy.asset?.id === pieces.asset.id) return false;
  const { uploadMode, multipartSizeBytes, capturedSizeBytes } = pieces;
  const sentSize = uploadMode === 'MULTIPART' ? multipartSizeBytes : capturedSizeBytes;
  return Boolean(sentSize) && copy.file.size > sentSize!;
}

/** Whether the service will not take it before its user has done something. */
function isRefused({ pieces, copy }: UnsentRecording): boolean {
  if (!copy || goesInPieces({ pieces, copy })) return false;
  const { state, lastError, nextTryAt } = copy;
  // A service that takes no pieces may still take the whole.
  const isWholeUntried =
    pieces?.phase === 'FAILED' &&
    !pieces.directFallbackPending &&
    !pieces.asset &&
    fitsOneUpload(copy);
  const isLeftToUser = state === 'ACTION_REQUIRED' && lastError !== undefined;
  return isLeftToUser && nextTryAt === undefined && !isWholeUntried;
}

function stepForCopy(copy: Copy, pieces: Pieces | undefined, now: number): NextStep | Rest {
  // Its page has not said its last word yet.
  if (copy.state === 'STANDBY' || (copy.nextTryAt ?? 0) > now) return 'LATER';
  if (!copy.asset && !fitsOneUpload(copy)) return 'CUT';
  return pieces && !pieces.directFallbackPending ? 'END_PIECES' : 'SEND_WHOLE';
}

/** What happens next with a recording that nobody else works on. */
export function nextStep(unsent: UnsentRecording, now: number, isOnline: boolean): NextStep | Rest {
  const { pieces, copy, savedIn } = unsent;
  if (!pieces && !copy) return 'GONE';
  if (pieces?.discardPending) return 'DISCARD';
  if (isOutgrown(unsent)) return 'SEND_LONGER';
  if (savedIn !== undefined || copy?.attached || pieces?.attachedMomentId !== undefined)
    return 'FORGET';
  if (needsConsent(unsent) || isRefused(unsent)) return 'ASKS_USER';
  if (!isOnline) return 'LATER';
  if (goesInPieces(unsent)) return (pieces!.nextRetryAt ?? 0) > now ? 'LATER' : 'SEND_PIECES';
  return copy ? stepForCopy(copy, pieces, now) : 'ASKS_USER';
}

/** When to try again, or to ask how far the service is. Nothing while only somebody else can tell that there is more. */
export function nextTime(
  { pieces, copy, savedIn }: UnsentRecording,
  now: number,
): number | undefined {
  const soon = now + 2000;
  // The device has not let go of it yet.
  if (savedIn !== undefined) return now + 30_000;
  if (pieces && goesInPieces({ pieces, copy })) {
    const isForPage = isBeingCaptured(pieces) && pieces.nextRetryAt === undefined;
    return isForPage ? undefined : Math.max(pieces.nextRetryAt ?? soon, now + 1000);
  }
  return copy?.state === 'STANDBY' ? undefined : Math.max(copy?.nextTryAt ?? soon, now + 1000);
}
