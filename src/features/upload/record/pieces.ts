import type { MomentAsset } from '#models/moments/moment.ts';
import type { FallbackMoment } from './copy.ts';

/** Where the audio belongs: a moment, or the one that is made for it. */
export interface SegmentedRecordingTarget {
  momentId?: number;
  fallback?: FallbackMoment;
  /** Whether the live session has finished the transcript of the moment. Unknown while it is absent. */
  realtimeFinalized?: boolean;
}

/**
 * CAPTURING and STOPPING belong to the page that records, the others to whoever sends. FAILED waits for the user, or for
 * a direct upload of the whole file.
 */
type SegmentedRecordingPhase =
  | 'CAPTURING'
  | 'STOPPING'
  | 'SEALED'
  | 'WAITING_FOR_NETWORK'
  | 'FINALIZING'
  | 'COMPLETED'
  | 'FAILED';

/** One recording that is sent piece by piece. Times are in milliseconds. */
export interface SegmentedRecordingManifest {
  localId: string;
  ownerId: number;
  /** The recording that the service manages, if this belongs to one. */
  recordingId?: string;
  /** What `recordingId` was until the service lost the recording, or its moment was deleted. */
  orphanedRecordingId?: string;
  /** With an orphaned recording: this holds all that its live audio held. */
  coversArchivedPcm?: boolean;
  /** Of the upload. */
  idempotencyKey: string;
  uploadMode: 'MULTIPART' | 'SEGMENTS';
  /** All parts are written and counted. */
  multipartSealed: boolean;
  multipartPartCount: number;
  multipartSizeBytes: number;
  /** The parts are cut from this copy instead of being stored. */
  multipartSource?: { recoveryId: string; partSizeBytes: number };
  filename: string;
  mimeType: string;
  /** ISO 8601. */
  startedAt: string;
  phase: SegmentedRecordingPhase;
  expectedSegmentCount: number;
  durationMs: number;
  capturedSizeBytes?: number;
  retryRound: number;
  nextRetryAt?: number;
  error?: string;
  target?: SegmentedRecordingTarget;
  /** Nothing more will be learned about the target. */
  attachmentTargetConfirmed: boolean;
  /** The page that records, and until when it is believed to live. */
  captureOwnerId?: string;
  captureLeaseExpiresAt?: number;
  recordingUploadId?: string;
  asset?: MomentAsset;
  attachedMomentId?: number;
  /** The copy of the whole file. */
  localBackupRecoveryId?: string;
  localBackupDurable: boolean;
  /** The copy is sent as one file instead. */
  directFallbackPending?: boolean;
  discardPending?: boolean;
  createdAt: number;
  updatedAt: number;
}

/** Whether the page that records it still works on it. */
export const isBeingCaptured = ({ phase }: SegmentedRecordingManifest): boolean =>
  phase === 'CAPTURING' || phase === 'STOPPING';

/** The copy of the whole file that stands for the recording in the upload queue. */
export const copyIdOf = (manifest: SegmentedRecordingManifest): string | undefined =>
  manifest.localBackupRecoveryId ?? manifest.multipartSource?.recoveryId;

interface Piece {
  id: string;
  localId: string;
}

/** One second of the recorder's own file. */
export interface SegmentedRecordingChunk extends Piece {
  sequence: number;
  blob: Blob;
  capturedAt: number;
}

/** Many chunks, sent as one part of the file. */
export interface SegmentedRecordingPart extends Piece {
  partNumber: number;
  /** Absent once it is sent and a copy of the whole file is safe, or when that copy is what is sent. */
  blob?: Blob;
  sizeBytes: number;
  phase: 'LOCAL_ONLY' | 'PUT_IN_FLIGHT' | 'UPLOADED';
  /** The last chunk that it covers. */
  lastPrimarySequence?: number;
  lastPrimaryCapturedAt?: number;
  contentMD5?: string;
  retryRound: number;
  nextRetryAt?: number;
  error?: string;
  updatedAt: number;
}

/** A stretch of the recording that can be played alone. */
export interface SegmentedRecordingSegment extends Piece {
  sequence: number;
  startOffsetMs: number;
  candidateDurationMs: number;
  /** As the service measured it. */
  durationMs?: number;
  blob: Blob;
  sha256: string;
  /** The stretch of managed audio that it was cut from, and where in it: a decimal number. */
  captureSegmentId?: string;
  captureSegmentOffsetMs?: string;
  phase: 'LOCAL_ONLY' | 'POST_IN_FLIGHT' | 'CONFIRM_PENDING' | 'AVAILABLE' | 'FAILED';
  updatedAt: number;
}
