import { baseMimeType } from '#base/baseMimeType.ts';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { findAndroidNativeHttp } from '#transport/http/nativeHttp.ts';
import type { Copy } from '../copies/copy.ts';
import type { SegmentedRecordingPart } from '../copies/pieces.ts';
import { noFailures } from '../copies/retries.ts';
import { inParts, piecesReady } from '../copies/uploadStrategy.ts';

const mebibyte = 1024 * 1024;
const largestFile = 2048 * mebibyte;
const partSizeBytes = 8 * mebibyte;
const longestMs = 24 * 60 * 60_000;
const mimeTypes = ['audio/webm', 'audio/mp4', 'audio/x-m4a'];

const isWithinTime = ({ durationMs }: Copy): boolean => durationMs > 0 && durationMs <= longestMs;

/** Whether a file is uploaded in parts although it is small enough for a single upload. */
export function isBetterCut(copy: Copy): boolean {
  const { multipartSource, localBackupSizeBytes = 0, mimeType } = copy;
  // The service has already refused the parts of this file.
  if (multipartSource) return false;
  const hasSeveralParts = localBackupSizeBytes > partSizeBytes;
  if (!hasSeveralParts || !mimeTypes.includes(baseMimeType(mimeType)) || !isWithinTime(copy))
    return false;
  // An interrupted upload can only be continued in parts.
  if (copy.uploadCheckpoint?.objectUploaded === false) return true;
  // Android would send the whole file as one string.
  return copy.directFallbackPending === true && findAndroidNativeHttp() !== undefined;
}

/** Divides a whole file into parts. Returns the parts and the changes to the copy. */
export function buildRecordingMultipartPlan(copy: Copy, file: File) {
  const { localId, target, localBackupRecoveryId } = copy;
  const mimeType = baseMimeType(file.type);
  if (!mimeTypes.includes(mimeType))
    throw new PermanentUploadError(t('recordingRecovery.multipartUnsupported'));
  const isWithinLimits = file.size > 0 && file.size <= largestFile && isWithinTime(copy);
  if (!isWithinLimits) throw new PermanentUploadError(t('recordingRecovery.multipartLimit'));
  if (target?.momentId === undefined && !target?.fallback)
    throw new PermanentUploadError(t('recordingRecovery.attachmentUnavailable'));

  const now = Date.now();
  const partCount = Math.ceil(file.size / partSizeBytes);
  const parts = Array.from({ length: partCount }, (_, index): SegmentedRecordingPart => ({
    id: `${localId}:part:${index + 1}`,
    localId,
    partNumber: index + 1,
    sizeBytes: Math.min(partSizeBytes, file.size - index * partSizeBytes),
    phase: 'LOCAL_ONLY',
    updatedAt: now,
  }));
  return {
    parts,
    idempotencyKey: randomUuid(),
    recordingUploadId: undefined,
    uploadCheckpoint: undefined,
    mimeType,
    ...piecesReady,
    ...inParts(partCount, file.size),
    multipartSource: { recoveryId: localBackupRecoveryId!, partSizeBytes },
    expectedSegmentCount: 0,
    ...noFailures,
  };
}
