import { hasWholeFile, isBeingCaptured, needsConsent, type Copy } from '../copies/copy.ts';
import { isDue } from '../copies/retries.ts';
import { fitsOneUpload, goesInPieces, isRefused } from '../copies/uploadStrategy.ts';
import { goesInParts } from './multipartPlan.ts';

export type NextStep =
  /** Its user has thrown it away. */
  | 'DISCARD'
  /** It has arrived, and only has to leave this device. */
  | 'FORGET'
  /** It has grown since it was sent. */
  | 'SEND_LONGER'
  /** The service has its sound. */
  | 'ADD_TO_MOMENT'
  | 'SEND_PIECES'
  /** The service takes no pieces of it, or no longer knows them: it is to take the whole. */
  | 'END_PIECES'
  | 'SEND_WHOLE'
  /** It is too long to be sent whole, or that has broken off, or is more than the device can take. */
  | 'CUT';

export type Rest =
  /** It is no longer on this device. */
  | 'GONE'
  /** It goes on by itself. */
  | 'LATER'
  /** Its moment is gone, or the service has refused it. */
  | 'ASKS_USER';

function isOutgrown(copy: Copy): boolean {
  const { asset, localBackupSizeBytes = 0, directFallbackPending, uploadMode } = copy;
  if (!asset) return false;
  const { multipartSizeBytes, capturedSizeBytes } = copy;
  const sentInPieces = uploadMode === 'MULTIPART' ? multipartSizeBytes : capturedSizeBytes;
  const sentSize = directFallbackPending ? copy.sentSizeBytes : sentInPieces;
  return Boolean(sentSize) && localBackupSizeBytes > sentSize!;
}

/** What happens next with a recording that nobody else works on. */
export function nextStep(copy: Copy | undefined, now: number, isOnline: boolean): NextStep | Rest {
  if (!copy) return 'GONE';
  if (copy.discardPending) return 'DISCARD';
  if (isOutgrown(copy)) return 'SEND_LONGER';
  if (copy.attachedMomentId !== undefined) return 'FORGET';
  if (needsConsent(copy) || isRefused(copy)) return 'ASKS_USER';
  const isInPieces = goesInPieces(copy);
  // Pieces that never get through wait no longer.
  const isItsTime = isInPieces || copy.phase === 'FAILED' || copy.asset;
  if (!isOnline || (isItsTime && !isDue(copy, now))) return 'LATER';
  // Its page has not said its last word yet.
  const isPlaced = copy.attachmentTargetConfirmed && copy.target !== undefined;
  if (copy.asset) return isPlaced ? 'ADD_TO_MOMENT' : 'LATER';
  if (isInPieces) return 'SEND_PIECES';
  if (!hasWholeFile(copy)) return 'ASKS_USER';
  if (!isPlaced) return 'LATER';
  if (!fitsOneUpload(copy) || goesInParts(copy)) return 'CUT';
  return copy.directFallbackPending ? 'SEND_WHOLE' : 'END_PIECES';
}

/** When to try again, or to ask how far the service is. Nothing while only somebody else can tell that there is more. */
export function nextTime(copy: Copy, now: number): number | undefined {
  const { attachedMomentId, nextRetryAt, attachmentTargetConfirmed, phase } = copy;
  // The device has not let go of it yet.
  if (attachedMomentId !== undefined) return now + 30_000;
  const isForPage = isBeingCaptured(copy) || (!attachmentTargetConfirmed && phase === 'FAILED');
  if (isForPage && nextRetryAt === undefined) return undefined;
  return Math.max(nextRetryAt ?? now + 2000, now + 1000);
}
