import { isAbortError, isNetworkFailure } from '#transport/failures/errors.ts';
import { isRecordingUploadRetryable } from '../recording/retryable.ts';
import {
  RecordingOwnerChangedError,
  SegmentedRecordingFinalizationPendingError,
  SegmentedRecordingUploadPendingError,
} from './failures.ts';

/** Whether the whole file may be sent instead, as the upload in pieces waits. */
export const isSegmentedRecordingUploadPending = (failure: unknown): boolean =>
  failure instanceof SegmentedRecordingUploadPendingError;

/** Whether nothing will go on before the user does something. */
export const recordingUploadNeedsUserAction = (failure: unknown): boolean =>
  !isAbortError(failure) &&
  !isSegmentedRecordingUploadPending(failure) &&
  !(failure instanceof SegmentedRecordingFinalizationPendingError) &&
  !(failure instanceof RecordingOwnerChangedError) &&
  !isNetworkFailure(failure) &&
  !isRecordingUploadRetryable(failure);
