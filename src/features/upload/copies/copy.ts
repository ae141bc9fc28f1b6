import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import type { KnowledgePlacement } from '#models/moments/calls.ts';
import type { MomentAsset, MomentType } from '#models/moments/moment.ts';

/** Moment that is created for a recording if it doesn't belong to one yet. */
export interface FallbackMoment {
  title: string;
  occurredAt: string;
  timeZone?: string;
  /** Default: "conversation". */
  type?: MomentType;
  knowledge?: KnowledgePlacement;
  idempotencyKey: string;
}

/** Moment to which the sound is added. Without a `momentId`, a moment is created from `fallback`. */
export interface RecordingTarget {
  momentId?: number;
  fallback?: FallbackMoment;
  /** Whether live transcription has completed the transcript of the moment. Undefined while this isn't known. */
  realtimeFinalized?: boolean;
}

/**
 * CAPTURING and STOPPING: a page is recording, or was closed while it recorded. SEALED to COMPLETED: the steps of the
 * upload in pieces. FAILED: no pieces are uploaded. The whole file is uploaded instead, if there is one.
 */
type RecordingPhase =
  | 'CAPTURING'
  | 'STOPPING'
  | 'SEALED'
  | 'WAITING_FOR_NETWORK'
  | 'FINALIZING'
  | 'COMPLETED'
  | 'FAILED';

/**
 * Stored data about a recording whose sound isn't in a moment yet. The sound itself is stored separately. Times are in
 * milliseconds. The page that records, the upload and the user change a copy at the same time, also from several
 * windows, so each change names only its own fields.
 */
export interface Copy {
  localId: string;
  ownerId: number;
  createdAt: number;
  updatedAt: number;
  discardPending?: boolean;

  // The sound.
  filename: string;
  mimeType: string;
  /** ISO 8601. */
  startedAt: string;
  durationMs: number;
  capturedSizeBytes?: number;

  // The moment that receives the sound.
  target?: RecordingTarget;
  /** Whether `target` is final. */
  attachmentTargetConfirmed: boolean;
  /** Whether the user has agreed to a new moment for this recording. */
  newMomentConfirmed?: boolean;
  /** Set when the moment has the sound. */
  attachedMomentId?: number;

  // The upload.
  phase: RecordingPhase;
  /** Set when the whole file is uploaded instead of the pieces. */
  directFallbackPending?: boolean;
  /** Set when the service has the sound. */
  asset?: MomentAsset;

  // The upload in pieces.
  uploadMode: 'MULTIPART' | 'SEGMENTS';
  idempotencyKey: string;
  recordingUploadId?: string;
  /** Whether all parts are written and counted. */
  multipartSealed: boolean;
  multipartPartCount: number;
  multipartSizeBytes: number;
  /** Set when the parts aren't stored, but cut from the whole file during the upload. */
  multipartSource?: { recoveryId: string; partSizeBytes: number };
  expectedSegmentCount: number;

  // The whole file.
  /** Id of the whole file, if there is one. */
  localBackupRecoveryId?: string;
  /** Whether the whole file is on the disk. Otherwise it is in this page's memory. */
  localBackupDurable: boolean;
  localBackupSizeBytes?: number;
  /** Progress of the upload of the whole file. */
  uploadCheckpoint?: UploadCheckpoint;
  /** Size of the whole file when it was uploaded. */
  sentSizeBytes?: number;

  // The next attempt.
  retryRound: number;
  nextRetryAt?: number;
  /** Time of the first failure since the upload last made progress. */
  waitingSince?: number;
  /** Whether the last attempt has failed because the service didn't respond. */
  isUnanswered?: boolean;
  /** Message for the user that explains why the upload waits. Undefined if it only waits for the network. */
  error?: string;

  // The page that makes the recording.
  captureOwnerId?: string;
  captureLeaseExpiresAt?: number;

  // The managed recording to which this copy belongs.
  recordingId?: string;
  /** Previous `recordingId`. Set when the service has lost the managed recording, or its moment was deleted. */
  orphanedRecordingId?: string;
  /** Whether this copy contains all of the live audio that this device has kept for `orphanedRecordingId`. */
  coversArchivedPcm?: boolean;
}

/** Whether the recording is still running, or was running when its page was closed. */
export const isBeingCaptured = ({ phase }: Copy): boolean =>
  phase === 'CAPTURING' || phase === 'STOPPING';

/** Whether the recording isn't in its moment yet, and the user hasn't deleted it. */
export const isWaiting = ({ attachedMomentId, discardPending }: Copy): boolean =>
  attachedMomentId === undefined && !discardPending;

export const hasWholeFile = ({ localBackupRecoveryId }: Copy): boolean =>
  localBackupRecoveryId !== undefined;
