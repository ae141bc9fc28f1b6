import type { KnowledgePlacement } from '#models/moments/calls.ts';
import type { MomentAsset, MomentType } from '#models/moments/moment.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';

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

/** Where the audio belongs: a moment, or the one that is made for it. */
export interface RecordingTarget {
  momentId?: number;
  fallback?: FallbackMoment;
  /** Whether the live session has finished the transcript of the moment. Unknown while it is absent. */
  realtimeFinalized?: boolean;
}

/** CAPTURING and STOPPING belong to the page that records, the others to whoever sends. FAILED: see `roadOf`. */
type RecordingPhase =
  | 'CAPTURING'
  | 'STOPPING'
  | 'SEALED'
  | 'WAITING_FOR_NETWORK'
  | 'FINALIZING'
  | 'COMPLETED'
  | 'FAILED';

/**
 * All that this device knows of a recording, until a moment has its sound. That lies beside it: in pieces, in a whole file,
 * or in both. Times are in milliseconds.
 */
export interface Copy {
  localId: string;
  ownerId: number;
  /** The recording that the service manages, if this belongs to one. */
  recordingId?: string;
  /** What `recordingId` was until the service lost the recording, or its moment was deleted. */
  orphanedRecordingId?: string;
  /** With an orphaned recording: this holds all that its live audio held. */
  coversArchivedPcm?: boolean;
  /** Of the upload in pieces. */
  idempotencyKey: string;
  uploadMode: 'MULTIPART' | 'SEGMENTS';
  /** All parts are written and counted. */
  multipartSealed: boolean;
  multipartPartCount: number;
  multipartSizeBytes: number;
  /** The parts are cut from the whole file instead of being stored. */
  multipartSource?: { recoveryId: string; partSizeBytes: number };
  filename: string;
  mimeType: string;
  /** ISO 8601. */
  startedAt: string;
  phase: RecordingPhase;
  expectedSegmentCount: number;
  durationMs: number;
  capturedSizeBytes?: number;
  retryRound: number;
  nextRetryAt?: number;
  /** Since when it has failed and nothing has arrived. */
  waitingSince?: number;
  /** The service has said nothing when it failed last. */
  isUnanswered?: boolean;
  /** Why it waits, in a sentence for the user, unless it is for the network. */
  error?: string;
  target?: RecordingTarget;
  /** Nothing more will be learned about the target. */
  attachmentTargetConfirmed: boolean;
  /** An earlier version has kept only a part of the recording: the user decides whether that becomes a moment. */
  partial?: boolean;
  /** The user has agreed to a new moment. */
  newMomentConfirmed?: boolean;
  /** The page that records, and until when it is believed to live. */
  captureOwnerId?: string;
  captureLeaseExpiresAt?: number;
  recordingUploadId?: string;
  /** Of the upload of the whole file. */
  uploadCheckpoint?: UploadCheckpoint;
  /** The service has the sound. */
  asset?: MomentAsset;
  /** How long the file was when it was sent whole. */
  sentSizeBytes?: number;
  attachedMomentId?: number;
  /** The whole file. */
  localBackupRecoveryId?: string;
  /** Whether it lies on the disk. Else this page has it in memory. */
  localBackupDurable: boolean;
  localBackupSizeBytes?: number;
  /** The service is to take the whole file. */
  directFallbackPending?: boolean;
  discardPending?: boolean;
  createdAt: number;
  updatedAt: number;
}

/** Whether the page that records it still works on it. */
export const isBeingCaptured = ({ phase }: Copy): boolean =>
  phase === 'CAPTURING' || phase === 'STOPPING';

export const hasWholeFile = ({ localBackupRecoveryId }: Copy): boolean =>
  localBackupRecoveryId !== undefined;

/** What the live audio of a recording that has lost its moment is keyed with, and what the recording itself. */
export const orphanedPcmPrefix = 'orphaned-pcm:';
export const orphanedRecordingPrefix = 'orphaned-recording:';

/** Whether only the user can say that this becomes a moment of its own. */
export const needsConsent = ({ newMomentConfirmed, partial, target }: Copy): boolean =>
  !newMomentConfirmed &&
  (partial === true ||
    (target?.momentId === undefined &&
      [orphanedPcmPrefix, orphanedRecordingPrefix].some((prefix) =>
        target?.fallback?.idempotencyKey.startsWith(prefix),
      )));
