/** The user, or the signed-in period, that the work belongs to is over. */
export class RecordingOwnerChangedError extends Error {
  override name = 'RecordingOwnerChangedError';
}

/** What was recorded is not complete here. */
export class SegmentedRecordingCaptureError extends Error {
  override name = 'SegmentedRecordingCaptureError';
}

/** The database leaves everything unanswered. Whoever waits for the recording has it from memory, or later. */
export class SilentDatabaseError extends SegmentedRecordingCaptureError {
  override name = 'SilentDatabaseError';
}

/** The copy of the whole file has grown past what was sent. */
export class SupersededRecordingBackupError extends SegmentedRecordingCaptureError {
  override name = 'SupersededRecordingBackupError';
}

/** The upload goes on when there is a network again. */
export class SegmentedRecordingUploadPendingError extends Error {
  override name = 'SegmentedRecordingUploadPendingError';
}

/** The service has all of it, and puts it together without us. */
export class SegmentedRecordingFinalizationPendingError extends Error {
  override name = 'SegmentedRecordingFinalizationPendingError';
}
