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
  /** A window of the version before counts here. */
  retryRound: number;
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
