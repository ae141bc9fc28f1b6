import { needsConsent } from '../copies/consent.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../copies/copy.ts';
import { isDue } from '../copies/retries.ts';
import { fitsOneUpload, goesInPieces, isRefused } from '../copies/uploadStrategy.ts';
import { isBetterCut } from './multipartPlan.ts';

export type NextStep =
  /** The user has deleted the recording. */
  | 'DISCARD'
  /** The moment has the sound, so the copy can be deleted. */
  | 'DELETE_COPY'
  /** The whole file has grown since its upload, so it is uploaded again. */
  | 'SEND_LONGER'
  /** The service has the sound, but the moment doesn't. */
  | 'ADD_TO_MOMENT'
  | 'SEND_PIECES'
  /** The service has refused or lost the pieces. Their upload is ended before the whole file is uploaded. */
  | 'END_PIECES'
  | 'SEND_WHOLE'
  /** A single upload isn't possible or was interrupted, so the whole file is compressed or divided into parts. */
  | 'CUT';

/** Why there is nothing to do now. */
export type NoStep =
  /** The copy is no longer on this device. */
  | 'GONE'
  /** The next attempt starts by itself. */
  | 'LATER'
  /** The moment was deleted, or the service has refused the recording. */
  | 'ASKS_USER';

/** Returns the size of what was uploaded. Undefined or 0 if it isn't known. */
function uploadedSize(copy: Copy): number | undefined {
  if (copy.directFallbackPending) return copy.sentSizeBytes;
  return copy.uploadMode === 'MULTIPART' ? copy.multipartSizeBytes : copy.capturedSizeBytes;
}

/** Whether the whole file has grown since its upload. */
function isOutgrown(copy: Copy): boolean {
  const uploadedBytes = copy.asset && uploadedSize(copy);
  return uploadedBytes ? (copy.localBackupSizeBytes ?? 0) > uploadedBytes : false;
}

/** Returns the next step for a recording that no other window is working on. */
export function nextStep(
  copy: Copy | undefined,
  now: number,
  isOnline: boolean,
): NextStep | NoStep {
  if (!copy) return 'GONE';
  if (copy.discardPending) return 'DISCARD';
  if (isOutgrown(copy)) return 'SEND_LONGER';
  if (copy.attachedMomentId !== undefined) return 'DELETE_COPY';
  if (needsConsent(copy) || isRefused(copy)) return 'ASKS_USER';
  const isInPieces = goesInPieces(copy);
  // If the pieces are stuck, the whole file is uploaded at once, without the delay after the last failure.
  const respectsDelay = isInPieces || copy.phase === 'FAILED' || copy.asset;
  if (!isOnline || (respectsDelay && !isDue(copy, now))) return 'LATER';
  // Until the target is confirmed, the page that records may still change it.
  const isPlaced = copy.attachmentTargetConfirmed && copy.target !== undefined;
  if (copy.asset) return isPlaced ? 'ADD_TO_MOMENT' : 'LATER';
  if (isInPieces) return 'SEND_PIECES';
  if (!hasWholeFile(copy)) return 'ASKS_USER';
  if (!isPlaced) return 'LATER';
  if (!fitsOneUpload(copy) || isBetterCut(copy)) return 'CUT';
  // `directFallbackPending` is set as soon as the upload of the pieces has ended.
  return copy.directFallbackPending ? 'SEND_WHOLE' : 'END_PIECES';
}

/**
 * Returns when to try again, or when to ask the service for its progress. Undefined if only the page that records can
 * continue.
 */
export function nextTime(copy: Copy, now: number): number | undefined {
  const { attachedMomentId, nextRetryAt, attachmentTargetConfirmed, phase } = copy;
  // The moment has the sound, but the device couldn't delete the copy yet.
  if (attachedMomentId !== undefined) return now + 30_000;
  const isForPage = isBeingCaptured(copy) || (!attachmentTargetConfirmed && phase === 'FAILED');
  if (isForPage && nextRetryAt === undefined) return undefined;
  return Math.max(nextRetryAt ?? now + 2000, now + 1000);
}
