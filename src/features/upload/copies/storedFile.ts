import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { isUploadCheckpoint, type UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { recordingIdOf } from './fileIds.ts';
import type { FallbackMoment, Copy } from './copy.ts';
import { asWhole } from './uploadStrategy.ts';

/** Whole file as stored in the database. Earlier versions of the client stored the state of the upload here, too. */
export interface StoredFile {
  recoveryId: string;
  ownerId: number;
  momentId?: number;
  blob: Blob;
  filename: string;
  mimeType: string;
  lastModified: number;
  durationSec: number;
  fallbackMoment?: FallbackMoment;
  newMomentConfirmed: boolean;
  uploadCheckpoint: UploadCheckpoint;
  asset?: MomentAsset;
  attached: boolean;
  manualUploadState?: 'STANDBY' | 'WAITING_FOR_NETWORK' | 'ACTION_REQUIRED';
  cloudProcessing: boolean;
  multipartUploading: boolean;
  segmentedLocalId?: string;
  lastError?: string;
  tries: number;
  nextTryAt?: number;
  realtimeFinalized: boolean;
  partial: boolean;
  createdAt: number;
  expiresAt: number;
}

/** Value of `expiresAt`. Files don't expire any more, but earlier versions of the client read this field. */
export const never = Number.MAX_SAFE_INTEGER;

/**
 * Returns a file in the form in which it is stored. Don't remove any of these fields, because earlier versions of the
 * client read them.
 */
export function storedFileOf(copy: Copy, file: File): StoredFile {
  const { localId, ownerId, target = {}, durationMs, createdAt, uploadCheckpoint } = copy;
  const { name: filename, type: mimeType, lastModified } = file;
  return {
    recoveryId: copy.localBackupRecoveryId!,
    ownerId,
    momentId: target.momentId,
    blob: file,
    filename,
    mimeType,
    lastModified,
    durationSec: durationMs / 1000,
    fallbackMoment: target.fallback,
    newMomentConfirmed: copy.newMomentConfirmed === true,
    uploadCheckpoint: uploadCheckpoint ?? newUploadCheckpoint(),
    asset: copy.asset,
    attached: false,
    manualUploadState: 'WAITING_FOR_NETWORK',
    cloudProcessing: false,
    multipartUploading: false,
    segmentedLocalId: localId,
    tries: 0,
    realtimeFinalized: target.realtimeFinalized === true,
    partial: false,
    createdAt,
    expiresAt: never,
  };
}

const finite = (value: unknown, otherwise: number): number =>
  Number.isFinite(value) ? (value as number) : otherwise;

const filled = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined;

/** Returns the file as it was before it was stored. */
export function fileOf({ blob, filename, mimeType, lastModified }: StoredFile): File {
  if (blob instanceof File && blob.name === filename) return blob;
  return new File([blob], filled(filename) ?? 'recording.webm', {
    type: filled(mimeType) ?? blob.type,
    lastModified: finite(lastModified, Date.now()),
  });
}

function readFallbackMoment(value: unknown): FallbackMoment | undefined {
  if (!isRecord(value)) return undefined;
  const { title, occurredAt, idempotencyKey } = value;
  return filled(title) && filled(occurredAt) && filled(idempotencyKey)
    ? (value as unknown as FallbackMoment)
    : undefined;
}

/** Checks an item of the database. Returns undefined if the item has no audio or no valid owner. */
export function parseStoredFile(stored: unknown): StoredFile | undefined {
  if (!isRecord(stored)) return undefined;
  const { recoveryId, ownerId, momentId, blob } = stored;
  const isNamed = typeof recoveryId === 'string' && (ownerId === 0 || isId(ownerId));
  if (!isNamed || !(blob instanceof Blob)) return undefined;
  if (blob.size === 0 && !isRecord(stored.asset)) return undefined;
  if (momentId !== undefined && !isId(momentId)) return undefined;
  return stored as unknown as StoredFile;
}

export const ownerOfFile = ({ segmentedLocalId, recoveryId }: StoredFile): string =>
  filled(segmentedLocalId) ?? recordingIdOf(recoveryId);

/** Values from which the record of a whole file is created. */
export interface FileFacts {
  localId: string;
  ownerId: number;
  file: Pick<File, 'name' | 'type' | 'lastModified'>;
  durationSec: number;
  target: Copy['target'];
}

/** Returns the record of a recording that exists only as a whole file. */
export function copyOfFile(facts: FileFacts): Copy {
  const { localId, ownerId, file, durationSec, target } = facts;
  const now = Date.now();
  return {
    localId,
    ownerId,
    idempotencyKey: randomUuid(),
    uploadMode: 'MULTIPART',
    multipartSealed: false,
    multipartPartCount: 0,
    multipartSizeBytes: 0,
    filename: file.name,
    mimeType: file.type,
    startedAt: new Date(file.lastModified).toISOString(),
    ...asWhole,
    expectedSegmentCount: 0,
    durationMs: Math.round(durationSec * 1000),
    target,
    attachmentTargetConfirmed: true,
    localBackupDurable: false,
    createdAt: now,
    updatedAt: now,
  };
}

/** Returns the target and the state of the upload, as stored by an earlier version. */
const uploadStateOf = (stored: StoredFile): Partial<Copy> => ({
  target: {
    momentId: stored.momentId,
    fallback: readFallbackMoment(stored.fallbackMoment),
    realtimeFinalized: stored.realtimeFinalized === true,
  },
  asset: isRecord(stored.asset) ? stored.asset : undefined,
  newMomentConfirmed: stored.newMomentConfirmed === true,
  retryRound: Math.max(0, finite(stored.tries, 0)),
  nextRetryAt: Number.isFinite(stored.nextTryAt) ? stored.nextTryAt : undefined,
  error: stored.manualUploadState === 'ACTION_REQUIRED' ? filled(stored.lastError) : undefined,
});

/** Adds to the record what an earlier version has stored with the whole file. */
export function withStoredFile(earlier: Copy | undefined, stored: StoredFile): Copy {
  const localId = ownerOfFile(stored);
  const { ownerId, durationSec, attached, momentId, partial, uploadCheckpoint } = stored;
  const uploadState = uploadStateOf(stored);
  const facts = { localId, ownerId, file: fileOf(stored), target: uploadState.target };
  const copy = earlier ?? {
    ...copyOfFile({ ...facts, durationSec: Math.max(0, finite(durationSec, 0)) }),
    createdAt: finite(stored.createdAt, Date.now()),
    partial: partial === true,
  };
  // Earlier versions offered an incomplete file as a new moment. Keep the original moment from the record instead.
  const isPart = partial === true && earlier?.target !== undefined && !stored.newMomentConfirmed;
  return {
    ...copy,
    ...(copy.directFallbackPending && !isPart && uploadState),
    // If the file is marked as attached but has no moment, the user has deleted the recording.
    ...(attached && (momentId ? { attachedMomentId: momentId } : { discardPending: true })),
    uploadCheckpoint: isUploadCheckpoint(uploadCheckpoint) ? uploadCheckpoint : undefined,
    localBackupRecoveryId: stored.recoveryId,
    localBackupDurable: true,
    localBackupSizeBytes: stored.blob.size,
  };
}
