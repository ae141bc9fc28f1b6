/** Thrown to stop work on a recording after its user has signed out, or after the recording was deleted. */
export class RecordingOwnerChangedError extends Error {
  override name = 'RecordingOwnerChangedError';
}

/** Thrown when the audio on this device is incomplete. */
export class SegmentedRecordingCaptureError extends Error {
  override name = 'SegmentedRecordingCaptureError';
}

/** Thrown when the database doesn't respond. */
export class SilentDatabaseError extends SegmentedRecordingCaptureError {
  override name = 'SilentDatabaseError';
}
