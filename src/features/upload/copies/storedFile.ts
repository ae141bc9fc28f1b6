import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { isUploadCheckpoint, type UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import type { FallbackMoment, Copy } from './copy.ts';
import { recordingIdOf } from './fileIds.ts';
import { asWhole } from './uploadStrategy.ts';

/** Whole file as stored in the database, with what is needed to create its record again. */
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
  uploadCheckpoint: UploadCheckpoint;
  segmentedLocalId?: string;
  realtimeFinalized: boolean;
  createdAt: number;
}

/** Returns a file in the form in which it is stored. */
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
    uploadCheckpoint: uploadCheckpoint ?? newUploadCheckpoint(),
    segmentedLocalId: localId,
    realtimeFinalized: target.realtimeFinalized === true,
    createdAt,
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
  if (!isNamed || !(blob instanceof Blob) || blob.size === 0) return undefined;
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

/** Adds a stored file to its record. If there is no record, creates one from what was stored with the file. */
export function withStoredFile(earlier: Copy | undefined, stored: StoredFile): Copy {
  const { ownerId, durationSec, momentId, fallbackMoment, uploadCheckpoint } = stored;
  const copy = earlier ?? {
    ...copyOfFile({
      localId: ownerOfFile(stored),
      ownerId,
      file: fileOf(stored),
      durationSec: Math.max(0, finite(durationSec, 0)),
      target: {
        momentId,
        fallback: readFallbackMoment(fallbackMoment),
        realtimeFinalized: stored.realtimeFinalized === true,
      },
    }),
    createdAt: finite(stored.createdAt, Date.now()),
  };
  return {
    ...copy,
    uploadCheckpoint: isUploadCheckpoint(uploadCheckpoint) ? uploadCheckpoint : undefined,
    localBackupRecoveryId: stored.recoveryId,
    localBackupDurable: true,
    localBackupSizeBytes: stored.blob.size,
  };
}
