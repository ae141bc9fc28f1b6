interface Piece {
  id: string;
  localId: string;
}

/** One second of the encoder's file. */
export interface SegmentedRecordingChunk extends Piece {
  sequence: number;
  blob: Blob;
  capturedAt: number;
}

/** Many chunks of the encoder's file, uploaded together. */
export interface SegmentedRecordingPart extends Piece {
  partNumber: number;
  /** Undefined if the part can be cut from the whole file, or is uploaded and no longer needed. */
  blob?: Blob;
  sizeBytes: number;
  phase: 'LOCAL_ONLY' | 'PUT_IN_FLIGHT' | 'UPLOADED';
  /** Sequence number of the last chunk in this part. */
  lastPrimarySequence?: number;
  lastPrimaryCapturedAt?: number;
  contentMD5?: string;
  updatedAt: number;
}

/** Stretch of the recording that can be played by itself. */
export interface SegmentedRecordingSegment extends Piece {
  sequence: number;
  startOffsetMs: number;
  candidateDurationMs: number;
  /** Duration as measured by the service. */
  durationMs?: number;
  blob: Blob;
  sha256: string;
  /** Where this segment begins in the live audio. The offset is a decimal number. */
  captureSegmentId?: string;
  captureSegmentOffsetMs?: string;
  phase: 'LOCAL_ONLY' | 'POST_IN_FLIGHT' | 'CONFIRM_PENDING' | 'AVAILABLE' | 'FAILED';
  updatedAt: number;
}
