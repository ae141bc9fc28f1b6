import { baseMimeType } from '#base/baseMimeType.ts';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import type { RecordingUploadRecoveryRecord } from '../record/copy.ts';
import type {
  SegmentedRecordingManifest,
  SegmentedRecordingPart,
  SegmentedRecordingTarget,
} from '../record/pieces.ts';

const mebibyte = 1024 * 1024;
const largestFile = 2048 * mebibyte;
const partSizeBytes = 8 * mebibyte;
const longestSeconds = 24 * 60 * 60;
const mimeTypes = ['audio/webm', 'audio/mp4', 'audio/x-m4a'];

type Copy = Pick<
  RecordingUploadRecoveryRecord,
  | 'recoveryId'
  | 'ownerId'
  | 'file'
  | 'durationSec'
  | 'momentId'
  | 'fallbackMoment'
  | 'realtimeFinalized'
>;

function targetOf(copy: Copy, existing?: SegmentedRecordingManifest): SegmentedRecordingTarget {
  const { momentId, fallbackMoment: fallback, realtimeFinalized } = copy;
  if (existing?.target) return existing.target;
  return momentId === undefined ? { fallback, realtimeFinalized } : { momentId, realtimeFinalized };
}

/** How the copy of a recording that is too long to be sent at once is cut into parts. */
export function buildRecordingMultipartPlan(
  copy: Copy,
  localId: string,
  existing?: SegmentedRecordingManifest,
): { manifest: SegmentedRecordingManifest; parts: SegmentedRecordingPart[] } {
  const { recoveryId, ownerId, file, durationSec } = copy;
  const mimeType = baseMimeType(file.type);
  if (!mimeTypes.includes(mimeType)) throw new Error(t('recordingRecovery.multipartUnsupported'));
  const isWithinLimits =
    file.size > 0 && file.size <= largestFile && durationSec > 0 && durationSec <= longestSeconds;
  if (!isWithinLimits) throw new Error(t('recordingRecovery.multipartLimit'));
  const target = targetOf(copy, existing);
  if (target.momentId === undefined && !target.fallback)
    throw new Error(t('recordingRecovery.attachmentUnavailable'));

  const now = Date.now();
  const partCount = Math.ceil(file.size / partSizeBytes);
  const manifest: SegmentedRecordingManifest = {
    localId,
    ownerId,
    idempotencyKey: randomUuid(),
    recordingId: existing?.recordingId,
    filename: file.name,
    mimeType,
    // The service puts the recordings of a moment in the order in which they were made.
    startedAt: existing?.startedAt ?? new Date(file.lastModified).toISOString(),
    phase: 'SEALED',
    uploadMode: 'MULTIPART',
    multipartSealed: true,
    multipartPartCount: partCount,
    multipartSizeBytes: file.size,
    multipartSource: { recoveryId, partSizeBytes },
    expectedSegmentCount: 0,
    durationMs: Math.round(durationSec * 1000),
    retryRound: 0,
    target,
    attachmentTargetConfirmed: true,
    localBackupRecoveryId: recoveryId,
    localBackupDurable: true,
    createdAt: existing?.createdAt ?? now,
    updatedAt: now,
  };
  const parts = Array.from({ length: partCount }, (_, index): SegmentedRecordingPart => ({
    id: `${localId}:part:${index + 1}`,
    localId,
    partNumber: index + 1,
    sizeBytes: Math.min(partSizeBytes, file.size - index * partSizeBytes),
    phase: 'LOCAL_ONLY',
    retryRound: 0,
    updatedAt: now,
  }));
  return { manifest, parts };
}
