import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import type { KnowledgePlacement } from '#models/moments/calls.ts';
import type { MomentAsset, MomentType } from '#models/moments/moment.ts';
import { isUploadCheckpoint, type UploadCheckpoint } from '#hosts/desktop/localRecording.ts';

/** The moment that a recording becomes when it belongs to none yet. */
export interface FallbackMoment {
  title: string;
  occurredAt: string;
  timeZone?: string;
  /** A conversation, when not given. */
  type?: MomentType;
  knowledge?: KnowledgePlacement;
  idempotencyKey: string;
}

/**
 * Who has the next word on a copy: the page that made it (STANDBY), this device as soon as it can send it, the user, or
 * somebody who has its audio already: the recording is being sent in parts, or the service is putting these together.
 */
export type CopyState =
  | 'STANDBY'
  | 'WAITING_FOR_NETWORK'
  | 'ACTION_REQUIRED'
  | 'MULTIPART_UPLOADING'
  | 'CLOUD_PROCESSING';

/** The copy of a recording that stays on the device until a moment holds the audio. */
export interface RecordingUploadRecoveryRecord {
  recoveryId: string;
  /** 0 for a copy from the time before owners, until a user proves to have its moment. */
  ownerId: number;
  momentId?: number;
  file: File;
  durationSec: number;
  fallbackMoment?: FallbackMoment;
  newMomentConfirmed: boolean;
  uploadCheckpoint: UploadCheckpoint;
  asset?: MomentAsset;
  attached: boolean;
  state: CopyState;
  segmentedLocalId?: string;
  lastError?: string;
  /** How often it could not be sent. */
  tries: number;
  /** When it goes on by itself although the last try has failed. */
  nextTryAt?: number;
  realtimeFinalized: boolean;
  /** Holds only a part of the recording: the user decides whether that becomes a moment. */
  partial: boolean;
  createdAt: number;
  /** Whether the disk holds it. */
  durable: boolean;
  /** From 0 to 1 while it is sent. */
  progress?: number;
}

/** Whether the copy itself is not sent, as its audio is with the service already or goes there in parts. */
export const isSentElsewhere = ({ state }: { state: CopyState }): boolean =>
  state === 'MULTIPART_UPLOADING' || state === 'CLOUD_PROCESSING';

/** The state as it has always been written: the last two of them are marks beside ACTION_REQUIRED. */
interface StoredState {
  manualUploadState?: 'STANDBY' | 'WAITING_FOR_NETWORK' | 'ACTION_REQUIRED';
  cloudProcessing: boolean;
  multipartUploading: boolean;
}

/** A record as it lies in the database. */
export interface StoredRecordingRecovery
  extends
    Omit<RecordingUploadRecoveryRecord, 'file' | 'durable' | 'progress' | 'state'>,
    StoredState {
  blob: Blob;
  filename: string;
  mimeType: string;
  lastModified: number;
  expiresAt: number;
}

/** Copies never expire. Those that once did are shown to the user. */
export const never = Number.MAX_SAFE_INTEGER;

export function serializeRecordingRecovery({
  file,
  state,
  durable: _durable,
  progress: _progress,
  ...record
}: RecordingUploadRecoveryRecord): StoredRecordingRecovery {
  const { name: filename, type: mimeType, lastModified } = file;
  return {
    ...record,
    manualUploadState:
      state === 'STANDBY' || state === 'WAITING_FOR_NETWORK' ? state : 'ACTION_REQUIRED',
    cloudProcessing: state === 'CLOUD_PROCESSING',
    multipartUploading: state === 'MULTIPART_UPLOADING',
    blob: file,
    filename,
    mimeType,
    lastModified,
    expiresAt: never,
  };
}

/** Who reads a copy from the disk is not the page that made it, so that one in STANDBY waits for its turn as well. */
function readState(stored: Partial<Record<keyof StoredState, unknown>>): CopyState {
  if (stored.manualUploadState !== 'ACTION_REQUIRED') return 'WAITING_FOR_NETWORK';
  if (stored.cloudProcessing === true) return 'CLOUD_PROCESSING';
  return stored.multipartUploading === true ? 'MULTIPART_UPLOADING' : 'ACTION_REQUIRED';
}

const finite = (value: unknown, otherwise: number): number =>
  Number.isFinite(value) ? (value as number) : otherwise;

const filled = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined;

function readFile({ blob, filename, mimeType, lastModified }: Record<string, unknown>) {
  if (!(blob instanceof Blob)) return undefined;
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

/** Reads what the database holds. A record without audio, or one that names nobody, says nothing. */
export function parseRecordingRecovery(stored: unknown): RecordingUploadRecoveryRecord | undefined {
  if (!isRecord(stored)) return undefined;
  const { recoveryId, ownerId, momentId, uploadCheckpoint } = stored;
  const file = readFile(stored);
  const asset = isRecord(stored.asset) ? (stored.asset as unknown as MomentAsset) : undefined;
  if (typeof recoveryId !== 'string' || !file || (file.size === 0 && !asset)) return undefined;
  if (ownerId !== 0 && !isId(ownerId)) return undefined;
  if (momentId !== undefined && !isId(momentId)) return undefined;
  if (!isUploadCheckpoint(uploadCheckpoint)) return undefined;

  return {
    recoveryId,
    ownerId,
    momentId,
    file,
    durationSec: Math.max(0, finite(stored.durationSec, 0)),
    fallbackMoment: readFallbackMoment(stored.fallbackMoment),
    newMomentConfirmed: stored.newMomentConfirmed === true,
    uploadCheckpoint,
    asset,
    attached: stored.attached === true,
    state: readState(stored),
    segmentedLocalId: filled(stored.segmentedLocalId),
    lastError: filled(stored.lastError),
    tries: Math.max(0, finite(stored.tries, 0)),
    nextTryAt: Number.isFinite(stored.nextTryAt) ? Number(stored.nextTryAt) : undefined,
    realtimeFinalized: stored.realtimeFinalized === true,
    partial: stored.partial === true,
    createdAt: finite(stored.createdAt, Date.now()),
    durable: true,
  };
}

/** What the live audio of a recording that has lost its moment is keyed with, and what the recording itself. */
export const orphanedPcmPrefix = 'orphaned-pcm:';
export const orphanedRecordingPrefix = 'orphaned-recording:';

/** Whether only the user can say that this becomes a moment of its own. */
export const needsNewMomentConfirmation = (record: RecordingUploadRecoveryRecord): boolean =>
  !record.newMomentConfirmed &&
  (record.partial ||
    [orphanedPcmPrefix, orphanedRecordingPrefix].some((prefix) =>
      record.fallbackMoment?.idempotencyKey.startsWith(prefix),
    ));
