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
