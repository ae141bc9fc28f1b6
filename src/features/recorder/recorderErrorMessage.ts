import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isHttpError, isRetryableError } from '#transport/failures/errors.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { t } from '#texts/texts.ts';
import type { TextKey } from '#texts/keys.ts';
import { useRecorderStore } from './recorderStore.ts';
import type { RecorderState } from './state.ts';

/** Failures that carry a text for the user. */
const spokenErrors = new Set([
  'SpokenError',
  'PersonalRecordingContinuityError',
  'ConferenceRecordingContinuityError',
  'RecordingPermissionError',
]);

const namedErrors: Record<string, TextKey> = {
  NotAllowedError: 'errors.micDenied',
  SecurityError: 'errors.micDenied',
  NotFoundError: 'errors.micNotFound',
  NotReadableError: 'errors.micBusy',
  TrackStartError: 'errors.micBusy',
};

/** What the user reads when a microphone cannot be had, if that is what has failed. */
export function microphoneErrorMessage(failure: unknown): string | undefined {
  const { name = '', message = '' } = failure instanceof Error ? failure : {};
  if (spokenErrors.has(name)) return message;
  const known = namedErrors[name];
  return known && t(known);
}

const isPassing = (failure: unknown): boolean =>
  (isHttpError(failure) && isRetryableError(failure)) ||
  (failure as Error).name === 'RecordingControlWaitTimeout';

/** What the recorder was about to do tells what has failed. */
function failedStep({ recording, stopping, resumeStage }: RecorderState): TextKey {
  if (recording) return 'microphone.resumePending';
  if (stopping) return 'errors.recordingInterrupted';
  const isContinuing = resumeStage !== undefined && resumeStage !== 'preparing';
  return isContinuing ? 'errors.recordingContinuationUnavailable' : 'errors.recordingStartFailed';
}

/** What the user reads when the recorder fails. */
export function recorderErrorMessage(failure: unknown): string {
  const known = microphoneErrorMessage(failure);
  if (known) return known;
  if ((failure as Error).name === 'QuotaExceededError') return t('errors.chunkSaveFailed');
  if (!isPassing(failure)) reportUnexpectedError(failure);
  return t(failedStep(useRecorderStore.getState()));
}

/** What the user reads when anything fails on the way to a microphone. Browsers explain themselves in English only. */
export const captureErrorMessage = (failure: unknown): string =>
  failure instanceof DOMException ? recorderErrorMessage(failure) : errorMessage(failure);
