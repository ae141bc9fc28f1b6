import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import type { MomentAsset } from '#models/moments/moment.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { isUploadCheckpoint, type UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { recordingIdOf } from './fileIds.ts';
import type { FallbackMoment, Copy } from './copy.ts';
import { asWhole } from './uploadStrategy.ts';

/** A whole file as it lies in the database, with what earlier versions had no other place for. */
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

/** They never expire. Those that once did are shown to the user. */
export const never = Number.MAX_SAFE_INTEGER;

/** A window of an earlier version, which may still be open, reads all of this. */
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

/** The file itself, as it was before it was stored. */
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

/** Reads what the database holds. A file without audio, or one that names nobody, says nothing. */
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

/** What the record of a whole file is made of. */
export interface FileFacts {
  localId: string;
  ownerId: number;
  file: Pick<File, 'name' | 'type' | 'lastModified'>;
  durationSec: number;
  target: Copy['target'];
}

/** The record of a recording of which there is nothing but the whole file. */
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

/** Where an earlier version knew the recording to belong, and how far its whole file was. */
const wayOfFile = (stored: StoredFile): Partial<Copy> => ({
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

/**
 * The recording with what an earlier version has noted beside its whole file. Where that is what was sent, it is right;
 * else the record is.
 */
export function withStoredFile(known: Copy | undefined, stored: StoredFile): Copy {
  const localId = ownerOfFile(stored);
  const { ownerId, durationSec, attached, momentId, partial, uploadCheckpoint } = stored;
  const way = wayOfFile(stored);
  const facts = { localId, ownerId, file: fileOf(stored), target: way.target };
  const copy = known ?? {
    ...copyOfFile({ ...facts, durationSec: Math.max(0, finite(durationSec, 0)) }),
    createdAt: finite(stored.createdAt, Date.now()),
    partial: partial === true,
  };
  // A part of it was offered as a moment of its own. It goes into the one that it was recorded for.
  const isPart = partial === true && known?.target !== undefined && !stored.newMomentConfirmed;
  return {
    ...copy,
    ...(copy.directFallbackPending && !isPart && way),
    // Thrown away, where no moment has it.
    ...(attached && (momentId ? { attachedMomentId: momentId } : { discardPending: true })),
    uploadCheckpoint: isUploadCheckpoint(uploadCheckpoint) ? uploadCheckpoint : undefined,
    localBackupRecoveryId: stored.recoveryId,
    localBackupDurable: true,
    localBackupSizeBytes: stored.blob.size,
  };
}
