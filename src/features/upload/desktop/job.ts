import type { LocalRecording } from '#hosts/desktop/localRecording.ts';
import { orphanedRecordingPrefix } from '../copies/copy.ts';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { autoRetryExhausted } from '#models/assets/uploadErrors.ts';

/** A finished recording on its way into a moment. */
export interface RecordingUploadJob extends Omit<
  LocalRecording,
  'mimeType' | 'momentId' | 'status' | 'isUnfinished'
> {
  /** In the desktop shell's store. Without one, `file` holds the audio. */
  localRecordingId?: string;
  file?: File;
  /** "retryable": it failed, and the user can try again. */
  status: 'queued' | 'processing' | 'retryable';
  /** From 0 to 1. */
  progress: number;
  errorCode?: string;
  /** This start has counted already, or the user asks for it: however often it fails now, the next start tries again. */
  isCounted: boolean;
}

/** Whether its moment is gone, so that only the user can say that it becomes another one. */
const needsNewMoment = ({ status, idempotencyKey }: RecordingUploadJob): boolean =>
  status === 'retryable' && idempotencyKey.startsWith(orphanedRecordingPrefix);

/** A job as the user sees it. */
export const itemOfJob = (job: RecordingUploadJob): RecordingUploadRecoveryItem => ({
  id: job.id,
  isDesktopFile: true,
  durable: job.localRecordingId !== undefined,
  partial: false,
  filename: job.filename,
  sizeBytes: job.size,
  createdAt: Date.parse(job.occurredAt),
  lastError: job.error,
  requiresNewMomentConfirmation: needsNewMoment(job),
  progress: job.status === 'processing' ? job.progress : undefined,
  state: job.status === 'retryable' ? 'ACTION_REQUIRED' : 'WAITING_FOR_NETWORK',
  uploading: job.status === 'processing',
});

export const newJob = {
  status: 'queued',
  progress: 0,
  autoAttempts: 0,
  permanentError: false,
  isCounted: false,
} as const;

/** Takes up a recording that an earlier start could not send. After too many failures the user decides. */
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
