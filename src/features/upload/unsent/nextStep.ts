import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import {
  needsNewMomentConfirmation,
  type RecordingUploadRecoveryRecord,
} from '../copies/records.ts';
import { isBeingCaptured, type SegmentedRecordingManifest } from '../pieces/device/records.ts';

/** What this device holds of a recording that is in no moment yet: the pieces in which it is sent, a copy of all, or both. */
export interface UnsentRecording {
  pieces?: SegmentedRecordingManifest;
  copy?: RecordingUploadRecoveryRecord;
}

export type NextStep =
  /** Its user has thrown it away. */
  | 'DISCARD'
  /** It has arrived, and only has to leave this device. */
  | 'FORGET'
  /** This page is at it. */
  | 'LEAVE'
  /** Its page was lost before the last of it was in a piece that can be sent. */
  | 'SEAL'
  | 'SEND_PIECES'
  | 'SEND_COPY'
  /**
   * The copy was once made of what a lost page had left, and offered as a moment of its own. It goes into the one that it
   * was recorded for.
   */
  | 'TAKE_BACK_COPY'
  /** Its moment is gone, or the service has refused it. */
  | 'ASK_USER';

/** Whether all of it is in pieces that can be sent, or was sent already. */
export const isSealed = (pieces: SegmentedRecordingManifest): boolean =>
  pieces.multipartSealed ||
  pieces.asset !== undefined ||
  pieces.attachedMomentId !== undefined ||
  (pieces.uploadMode === 'SEGMENTS' && !isBeingCaptured(pieces) && pieces.phase !== 'FAILED');

function stepForCopy(
  copy: RecordingUploadRecoveryRecord,
  pieces?: SegmentedRecordingManifest,
): NextStep {
  if (copy.state === 'STANDBY') return 'LEAVE';
  // A service that takes no pieces may still take the whole.
  const isWholeUntried =
    pieces?.phase === 'FAILED' &&
    !pieces.directFallbackPending &&
    !pieces.asset &&
    copy.file.size <= MAX_DIRECT_UPLOAD_BYTES;
  const isRefused =
    copy.state === 'ACTION_REQUIRED' && copy.lastError !== undefined && !isWholeUntried;
  return isRefused || needsNewMomentConfirmation(copy) ? 'ASK_USER' : 'SEND_COPY';
}

/** What happens next with a recording that no other window works on. */
export function nextStep({ pieces, copy }: UnsentRecording): NextStep {
  if (pieces?.discardPending) return 'DISCARD';
  if (copy?.attached) return 'FORGET';
  const canGoOn = pieces && !pieces.directFallbackPending && pieces.phase !== 'FAILED';
  if (canGoOn && isSealed(pieces)) return 'SEND_PIECES';
  if (copy?.partial && pieces?.target && !copy.newMomentConfirmed) return 'TAKE_BACK_COPY';
  if (copy) return stepForCopy(copy, pieces);
  if (!pieces) return 'LEAVE';
  return isSealed(pieces) ? 'SEND_PIECES' : 'SEAL';
}
