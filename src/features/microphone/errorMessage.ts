import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { UserFacingError } from './userFacingError.ts';

const namedErrors: Record<string, TextKey> = {
  NotAllowedError: 'errors.micDenied',
  SecurityError: 'errors.micDenied',
  NotFoundError: 'errors.micNotFound',
  // WebKit throws this error if there is no microphone.
  OverconstrainedError: 'errors.micNotFound',
  NotReadableError: 'errors.micBusy',
  TrackStartError: 'errors.micBusy',
};

/** Returns the message for a microphone that can't be opened, or undefined if the failure has another cause. */
export function microphoneErrorMessage(failure: unknown): string | undefined {
  if (failure instanceof UserFacingError) return failure.message;
  // Without a microphone, WebKit throws an object that is no `Error`.
  const messageKey = namedErrors[(failure as Error | undefined)?.name ?? ''];
  return messageKey && t(messageKey);
}

/** Returns the message for a recording that can't start, in the user's language. */
export function captureErrorMessage(failure: unknown): string {
  const microphoneMessage = microphoneErrorMessage(failure);
  if (microphoneMessage) return microphoneMessage;
  if (!(failure instanceof DOMException)) return errorMessage(failure);
  reportUnexpectedError(failure);
  return t('errors.recordingStartFailed');
}
