import type { LocalRecording } from '#hosts/desktop/localRecording.ts';
import { autoRetryExhausted } from '#models/assets/uploadErrors.ts';
import { asksFirst } from '../copies/consent.ts';
import type { RecordingUploadRecoveryItem, UploadStatus } from '../copies/notices.ts';

/** Finished recording that is being uploaded to its moment. */
export interface RecordingUploadJob extends Omit<
  LocalRecording,
  'mimeType' | 'momentId' | 'status' | 'isUnfinished'
> {
  /** Id in the desktop shell's store. If undefined, `file` holds the audio. */
  localRecordingId?: string;
  file?: File;
  /** "retryable" means that the upload has failed, and that the user can try again. */
  status: 'queued' | 'processing' | 'retryable';
  /** From 0 to 1. */
  progress: number;
  errorCode?: string;
  /** Set when a further failure must not increase `autoAttempts`, for example after the user has pressed "Retry". */
  isCounted: boolean;
}

function uploadStatusOf({ status, idempotencyKey, error }: RecordingUploadJob): UploadStatus {
  // With such a key, the moment was deleted, and the user must agree to a new one.
  if (status === 'retryable') return asksFirst(idempotencyKey) ? 'question' : 'failed';
  return error === undefined ? 'waiting' : 'delayed';
}

/** Returns a job in the form that the upload queue shows. */
export const itemOfJob = (job: RecordingUploadJob): RecordingUploadRecoveryItem => ({
  id: job.id,
  isDesktopFile: true,
  durable: job.localRecordingId !== undefined,
  filename: job.filename,
  sizeBytes: job.size,
  createdAt: Date.parse(job.occurredAt),
  lastError: job.error,
  requiresNewMomentConfirmation: uploadStatusOf(job) === 'question',
  progress: job.status === 'processing' ? job.progress : undefined,
  status: uploadStatusOf(job),
  uploading: job.status === 'processing',
});

export const newJob = {
  status: 'queued',
  progress: 0,
  autoAttempts: 0,
  permanentError: false,
  isCounted: false,
} as const;

/** Creates a job for a recording in the desktop shell's store. */
export function jobFromLocalRecording(recording: LocalRecording): RecordingUploadJob {
  const { error, ...about } = recording;
  const isLeftToUser = autoRetryExhausted(recording);
  const { id, filename, size, title, occurredAt, idempotencyKey, uploadCheckpoint } = about;
  const { durationSec, sourceText, managedMomentId, realtimeFinalized } = about;
  return {
    ...newJob,
    id,
    localRecordingId: id,
    filename,
    size,
    title,
    occurredAt,
    idempotencyKey,
    uploadCheckpoint,
    durationSec,
    sourceText,
    managedMomentId,
    realtimeFinalized,
    autoAttempts: recording.autoAttempts,
    permanentError: recording.permanentError,
    ...(isLeftToUser && { status: 'retryable', error }),
  };
}
