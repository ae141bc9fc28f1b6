import { SegmentedRecordingUploadPendingError } from './failures.ts';

/** Whether the whole file may be sent instead, as the upload in pieces waits. */
export const isSegmentedRecordingUploadPending = (failure: unknown): boolean =>
  failure instanceof SegmentedRecordingUploadPendingError;

/** Whether nothing will go on before the user does something. */
export function recordingUploadNeedsUserAction(_failure: unknown): boolean {
  throw new Error('Not there yet');
}
