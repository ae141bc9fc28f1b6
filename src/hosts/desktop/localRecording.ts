import { isRecord } from '#base/isRecord.ts';
import type { RecordingFile } from './contract.ts';

/** The progress of an upload, so that it can continue after a restart. */
export interface UploadCheckpoint {
  clientUploadKey: string;
  uploadId?: string;
  objectUploaded?: boolean;
}

/** A recording in a file on the user's disk. */
export interface LocalRecording {
  id: string;
  filename: string;
  mimeType: string;
  size: number;
  title: string;
  occurredAt: string;
  idempotencyKey: string;
  uploadCheckpoint?: UploadCheckpoint;
  durationSec?: number;
  /** The transcript so far. */
  sourceText?: string;
  /** The moment that the service created when the recording began. */
  managedMomentId?: number;
  /** The moment that the uploaded recording belongs to. */
  momentId?: number;
  /** "retryable" after a failed upload. "uploaded" files are kept for playback. */
  status: 'pending' | 'retryable' | 'uploaded';
  error?: string;
  /** The number of failed uploads that the client started by itself. */
  autoAttempts: number;
  permanentError: boolean;
  /** Whether the service already has the complete transcript. */
  realtimeFinalized?: boolean;
  /** Set while the file is incomplete. */
  isUnfinished?: boolean;
}

/** What the recorder stores with a recording on the disk. */
export interface LocalRecordingInput {
  filename: string;
  mimeType: string;
  title?: string;
  occurredAt?: string;
  idempotencyKey?: string;
  ownerId?: string;
  durationSec?: number;
  sourceText?: string;
  managedMomentId?: number;
}

const longestCheckpointText = 128;

/** Not translated, because stored recordings keep their title when the language changes. */
export const defaultRecordingTitle = '录音笔记';

export const filledText = (value: unknown): string | undefined =>
  typeof value === 'string' ? value.trim() || undefined : undefined;

export const positiveNumber = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : undefined;

const booleanOrNothing = (value: unknown): boolean | undefined =>
  typeof value === 'boolean' ? value : undefined;

function readCheckpoint(stored: unknown): UploadCheckpoint | undefined {
  if (!isRecord(stored)) return undefined;
  const { clientUploadKey, uploadId, objectUploaded } = stored;
  if (typeof clientUploadKey !== 'string' || clientUploadKey === '') return undefined;
  return {
    clientUploadKey,
    uploadId: typeof uploadId === 'string' ? uploadId : undefined,
    objectUploaded: booleanOrNothing(objectUploaded),
  };
}

export function isUploadCheckpoint(value: unknown): value is UploadCheckpoint {
  if (!isRecord(value)) return false;
  const { clientUploadKey, uploadId, objectUploaded } = value;
  const fits = (text: unknown) => typeof text === 'string' && text.length <= longestCheckpointText;
  return (
    filledText(clientUploadKey) !== undefined &&
    fits(clientUploadKey) &&
    (uploadId === undefined || fits(uploadId)) &&
    (objectUploaded === undefined || typeof objectUploaded === 'boolean')
  );
}

function readAttempts(stored: unknown, status: LocalRecording['status']): number {
  if (typeof stored === 'number' && Number.isInteger(stored) && stored >= 0) return stored;
  return status === 'retryable' ? 1 : 0;
}

export function toLocalRecording({ metadata, ...file }: RecordingFile): LocalRecording {
  const status =
    metadata.status === 'retryable' || metadata.status === 'uploaded' ? metadata.status : 'pending';
  return {
    id: file.id,
    filename: file.filename,
    mimeType: file.mimeType || 'audio/webm',
    size: file.size,
    title: filledText(metadata.title) ?? defaultRecordingTitle,
    occurredAt: filledText(metadata.occurredAt) ?? (file.createdAt || new Date().toISOString()),
    idempotencyKey: filledText(metadata.idempotencyKey) ?? `recording:${file.id}`,
    uploadCheckpoint: readCheckpoint(metadata.uploadCheckpoint),
    durationSec: positiveNumber(metadata.durationSec),
    sourceText: filledText(metadata.sourceText),
    managedMomentId: positiveNumber(metadata.managedMomentId),
    momentId: positiveNumber(metadata.momentId),
    status,
    error: filledText(metadata.error),
    autoAttempts: readAttempts(metadata.autoAttempts, status),
    permanentError: metadata.permanentError === true,
    realtimeFinalized: booleanOrNothing(metadata.realtimeFinalized),
    isUnfinished: !file.sha256,
  };
}
