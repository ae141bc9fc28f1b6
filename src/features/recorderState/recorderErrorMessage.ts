import { isDiskFull } from '#base/isDiskFull.ts';
import { microphoneErrorMessage } from '#features/microphone/errorMessage.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { isHttpError, isRefusal } from '#transport/failures/errors.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { useRecorderStore } from './recorderStore.ts';
import type { RecorderState } from './state.ts';

/**
 * Whether the failure may be temporary: the service was unreachable, had an internal error or didn't answer in time.
 */
export const isPassingFailure = (failure: unknown): boolean =>
  (isHttpError(failure) && !isRefusal(failure)) ||
  (failure as Error).name === 'RecordingControlWaitTimeout';

/** Returns a message that names the step that has failed, such as a start or the end of a pause. */
export function failedStep({ phase, resumeStage }: RecorderState): TextKey {
  if (phase === 'paused') return 'microphone.stillPaused';
  if (phase === 'recording') return 'microphone.resumePending';
  if (phase === 'stopping') return 'errors.recordingInterrupted';
  const isContinuing = resumeStage !== undefined && resumeStage !== 'preparing';
  return isContinuing ? 'errors.recordingContinuationUnavailable' : 'errors.recordingStartFailed';
}

/** Returns the text that the user reads when the recorder fails. */
export function recorderErrorMessage(failure: unknown): string {
  const microphoneMessage = microphoneErrorMessage(failure);
  if (microphoneMessage) return microphoneMessage;
  if (isDiskFull(failure)) return t('errors.chunkSaveFailed');
  if (!isPassingFailure(failure)) reportUnexpectedError(failure);
  return t(failedStep(useRecorderStore.getState()));
}
